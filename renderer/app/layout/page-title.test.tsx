import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Link, MemoryRouter, Route, Routes } from 'react-router'
import { expect, it } from 'vitest'
import { setFocusReturnTarget } from '@/core/page/focus-return'
import { PAGE_HEADING_ID, usePageTitle } from './page-title'
import { SkipLink } from './skip-link'

function Page({ pbxName }: { pbxName?: string }) {
  const { pageName } = usePageTitle({ pbxName, mainContentId: 'main' })
  return (
    <>
      <SkipLink targetId="main">Skip</SkipLink>
      <Link to="/calls/7">Call 7</Link>
      <Link to="/voicemails">Voicemail</Link>
      <Link to="/faxes">Fax</Link>
      <div role="dialog">
        <Link to="/contacts">Contacts</Link>
      </div>
      <main id="main" tabIndex={-1}>
        <h1 id={PAGE_HEADING_ID} tabIndex={-1}>
          {pageName}
        </h1>
        <Link to="/settings/profile">Settings</Link>
      </main>
    </>
  )
}

function open(path: string, pbxName?: string) {
  render(
    <MemoryRouter initialEntries={[path]}>
      <Routes>
        <Route path="*" element={<Page {...(pbxName && { pbxName })} />} />
      </Routes>
    </MemoryRouter>,
  )
}

const follow = (name: string) => userEvent.click(screen.getByRole('link', { name }))

it.each([
  ['/call-analytics/5', 'Smile', 'Call Analytics – Smile | Vantri Vavov'],
  ['/missed-calls', '', 'Missed Calls | Vantri Vavov'],
  ['/schedules', 'Smile', 'Smile | Vantri Vavov'],
  ['/', '', 'Vantri Vavov'],
])('names the window of %s on the PBX "%s"', (path, pbxName, title) => {
  open(path, pbxName)
  expect(document.title).toBe(title)
})

it('leads the keyboard to the heading of another section, and leaves it alone within one', async () => {
  open('/calls')
  await follow('Call 7')
  expect(document.activeElement?.textContent).toBe('Call 7')
  await follow('Voicemail')
  expect(document.activeElement).toBe(screen.getByRole('heading', { name: 'Voicemail' }))
})

it('leaves the keyboard where the page or a dialog has it, or brings it where somebody asked for it', async () => {
  open('/calls')
  await follow('Settings')
  expect(document.activeElement?.textContent).toBe('Settings')
  await follow('Contacts')
  expect(document.activeElement?.textContent).toBe('Contacts')
  setFocusReturnTarget(screen.getByRole('link', { name: 'Call 7' }))
  await follow('Fax')
  expect(document.activeElement?.textContent).toBe('Call 7')
  await follow('Voicemail')
  expect(document.activeElement?.textContent).toBe('Voicemail')
  expect(document.activeElement?.tagName).toBe('H1')
})

it('skips to the page without changing the address', async () => {
  open('/calls')
  await follow('Skip')
  expect(document.activeElement).toBe(screen.getByRole('main'))
  expect(location.hash).toBe('')
})
