/*
 * Tests the document title, the movement of focus between sections, and the skip link. `openPage`
 * mounts a small `Page` in a memory router, and the tests then click its links and check where the
 * focus ends up. The links sit outside `main`, inside it, in a dialog and in a menu, because the
 * place of the focused link decides whether the heading takes the focus.
 */
import { act, cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, Link, RouterProvider } from 'react-router'
import { expect, it } from 'vitest'
import { setFocusReturnTarget } from '@/core/keyboard/focus-return'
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

/**
 * `Page` is the element of the parent route, so it stays mounted while the child routes change, as
 * the hook needs to compare sections. It also serves as the fallback during a first load, which
 * lets a test read the title right after opening `/contacts`. An empty `pbxName` is left out of
 * the props.
 */
function openPage(path: string, pbxName?: string, loadContacts = async (): Promise<unknown> => null) {
  const element = <Page {...(pbxName && { pbxName })} />
  const pages = [
    { path: 'contacts', loader: loadContacts, element: '' },
    { path: '*', element: '' },
  ]
  const router = createMemoryRouter(
    [{ path: '/', element, children: pages, hydrateFallbackElement: element }],
    {
      initialEntries: [path],
    },
  )
  render(<RouterProvider router={router} />)
  return router
}

const clickLink = (name: string) => userEvent.click(screen.getByRole('link', { name }))

/**
 * The name has to be both the link's text and the translated title of the section, because the new
 * heading shows that the section is open.
 */
async function openSection(name: string) {
  await clickLink(name)
  await screen.findByRole('heading', { name })
}

/**
 * Polls because the focus moves in an effect after navigation. The tag is compared too, since a
 * link and the heading can have the same text: 'Voicemail' is an A before the move and an H1 after
 * it.
 */
const expectFocusOn = (name: string, tagName = 'A') =>
  expect
    .poll(() => [document.activeElement?.textContent, document.activeElement?.tagName])
    .toEqual([name, tagName])

it.each([
  ['/call-analytics/5', 'Smile', 'Call Analytics – Smile | Vantri Vavov'],
  ['/missed-calls', '', 'Missed Calls | Vantri Vavov'],
  ['/schedules', 'Smile', 'Smile | Vantri Vavov'],
  ['/', '', 'Vantri Vavov'],
])('sets the document title of %s on the PBX "%s"', (path, pbxName, title) => {
  openPage(path, pbxName)
  expect(document.title).toBe(title)
})

it('has a title for every area of the app except the schedules', () => {
  const routes = routeTable.flatMap(({ children = [] }) => children)
  // Looks one level into routes without a path, and skips those with a loader. The set below then
  // reduces the paths to distinct first segments.
  const pages = routes
    .flatMap(route => (route.path ? [route] : (route.children ?? [])))
    .filter(route => route.path && !route.loader)
  const areas = new Set(pages.map(route => route.path?.split('/')[0]))
  const unnamed = [...areas].filter(area => {
    openPage(`/${area}`)
    // Must be read before `cleanup`, because unmounting resets the title to `PRODUCT_TITLE` and
    // every area would then look unnamed.
    const { title } = document
    cleanup()
    return title === PRODUCT_TITLE
  })
  expect(unnamed, 'NAV_TITLE_KEYS in page-title.ts names them').toEqual(['schedules'])
})

// `/calls` and `/calls/7` share the section 'calls', so the first click moves nothing.
it('focuses the heading of another section, and keeps the focus within a section', async () => {
  openPage('/calls')
  await clickLink('Call 7')
  await expectFocusOn('Call 7')
  await openSection('Voicemail')
  await expectFocusOn('Voicemail', 'H1')
})

it('keeps the focus in the page or a dialog, or moves it to the requested element', async () => {
  openPage('/calls')
  await openSection('Settings')
  await expectFocusOn('Settings')
  await openSection('Status')
  await expectFocusOn('Status')
  await openSection('Contacts')
  await expectFocusOn('Contacts')
  // The target is used up by the next change of section, so the step to 'Voicemail' focuses the
  // heading again.
  setFocusReturnTarget(screen.getByRole('link', { name: 'Call 7' }))
  await openSection('Fax')
  await expectFocusOn('Call 7')
  await openSection('Voicemail')
  await expectFocusOn('Voicemail', 'H1')
})

it('leaves the focus where the user moved it while a page was loading', async () => {
  let finishLoading = () => {}
  // Keeps the loader pending until the test has moved the focus.
  openPage('/calls', '', () => new Promise<void>(resolve => (finishLoading = resolve)))
  await clickLink('Contacts')
  screen.getByRole('link', { name: 'Fax' }).focus()
  finishLoading()
  await screen.findByRole('heading', { name: 'Contacts' })
  await expectFocusOn('Fax')
})

it('leaves the focus where the user moved it before the first section was open', async () => {
  const router = openPage('/')
  screen.getByRole('link', { name: 'Fax' }).focus()
  await act(() => router.navigate('/calls'))
  await screen.findByRole('heading', { name: 'Calls' })
  await expectFocusOn('Fax')
})

it('skips to the page without changing the address', async () => {
  openPage('/calls')
  await clickLink('Skip')
  expect(document.activeElement).toBe(screen.getByRole('main'))
  // Reads the window's address, not the memory router's. The skip link is a plain anchor, so
  // following its `href` would show up here.
  expect(location.hash).toBe('')
})
