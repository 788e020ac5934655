/*
 * Compares the menu template as plain data, so no Electron app has to run: the only import from
 * Electron is a type. Both tests pass a variation of one signed-out Windows state and the same
 * mocked actions to `createMenuTemplate`. The first turns whole menus into lines of text for each
 * platform, the second picks single items by their position.
 */
import type { MenuItemConstructorOptions } from 'electron'
import { expect, it, vi } from 'vitest'
import { createMenuTemplate, type MenuState } from './menu-template'

const actions = {
  showAbout: vi.fn(),
  openSettings: vi.fn(),
  selectColorMode: vi.fn(),
  openSupportSite: vi.fn(),
  openDevTools: vi.fn(),
  reload: vi.fn(),
}
const state: MenuState = {
  platform: 'win32',
  appName: 'Vantri Vavov',
  isSignedIn: false,
  colorMode: 'dark',
  isDebugMode: false,
}

const listItems = ({ submenu }: MenuItemConstructorOptions): MenuItemConstructorOptions[] =>
  Array.isArray(submenu) ? submenu : []
/**
 * A label wins over a role, and a separator becomes `|`. Labels such as `About` and roles such as
 * `quit` therefore stand side by side in `File: About Settings... | quit`. Submenus below the
 * first level show only their own label, as `Theme` does.
 */
const formatMenu = (menu: MenuItemConstructorOptions) =>
  `${menu.label ?? menu.role}: ${listItems(menu)
    .map(({ type, label, role }) => (type === 'separator' ? '|' : (label ?? role)))
    .join(' ')}`

it.each([
  [
    'win32',
    [
      'File: About Settings... | quit',
      'Edit: undo redo | cut copy paste delete | selectAll',
      'View: Reload Force Reload | resetZoom zoomIn zoomOut | togglefullscreen | Theme',
      'Window: minimize close',
      'help: Support Debug Tools',
    ],
  ],
  [
    'darwin',
    [
      'Vantri Vavov: About Vantri Vavov Settings... | services | hide hideOthers unhide | quit',
      'Edit: undo redo | cut copy paste pasteAndMatchStyle delete selectAll | Speech',
      'View: Reload Force Reload | resetZoom zoomIn zoomOut | togglefullscreen | Theme',
      'window: minimize zoom | front',
      'help: Support Debug Tools',
    ],
  ],
])('has the menus of %s', (platform, outlines) => {
  expect(createMenuTemplate({ ...state, platform }, actions).map(formatMenu)).toEqual(outlines)
})

it('depends on the sign-in, the color mode and the debug mode', () => {
  // The gap in the pattern skips the Edit menu. The defaults satisfy the type checker, and if a
  // menu were missing, the expectations below would fail.
  const [file = {}, , view = {}] = createMenuTemplate(
    { ...state, isSignedIn: true, isDebugMode: true },
    actions,
  )
  expect(listItems(file)[1]).toMatchObject({ id: 'settings', enabled: true, accelerator: 'Ctrl+S' })
  // Debug mode appends the developer tools after the theme submenu, so these two are the last
  // items. Without it, the theme submenu itself would be last.
  const [theme = {}, tools = {}] = listItems(view).slice(-2)
  expect(tools.role).toBe('toggleDevTools')
  const themes = listItems(theme)
  expect(themes.map(({ id, checked }) => [id, checked])).toEqual([
    ['theme-light', false],
    ['theme-dark', true],
    ['theme-system', false],
  ])
})
