import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Link, MemoryRouter, Route, Routes } from 'react-router'
import { expect, it } from 'vitest'
import { setFocusReturnTarget } from '@/core/page/focus-return'
import { routeTable } from '../routes/route-table'
import { PAGE_HEADING_ID, PRODUCT_TITLE, usePageTitle } from './page-title'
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
      <div role="menu">
        <Link to="/status">Status</Link>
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

it('knows a name for every area of the app; the schedules alone have none', () => {
  const routes = routeTable.flatMap(({ children = [] }) => children)
  const pages = routes
    .flatMap(route => (route.path ? [route] : (route.children ?? [])))
    .filter(route => route.path && !route.loader)
  const areas = new Set(pages.map(route => route.path?.split('/')[0]))
  const unnamed = [...areas].filter(area => {
    open(`/${area}`)
    const { title } = document
    cleanup()
    return title === PRODUCT_TITLE
  })
  expect(unnamed, 'NAV_TITLE_KEYS in page-title.ts names them').toEqual(['schedules'])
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
  await follow('Status')
  expect(document.activeElement?.textContent).toBe('Status')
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
