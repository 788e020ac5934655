// Replaces Electron's menus. Tests read them and click their items.
import type { Menu as ElectronMenu, MenuItem as ElectronMenuItem, MenuItemConstructorOptions } from 'electron'
import { app } from './app'
import { BrowserWindow } from './browser-window'

type Role = NonNullable<MenuItemConstructorOptions['role']>

/** The standard labels that differ from the name of the role. */
const LABELS: Partial<Record<Role, string>> = {
  close: 'Close Window',
  front: 'Bring All to Front',
  help: 'Help',
  pasteAndMatchStyle: 'Paste and Match Style',
  resetZoom: 'Actual Size',
  toggleDevTools: 'Toggle Developer Tools',
  togglefullscreen: 'Toggle Full Screen',
  unhide: 'Show All',
}

/**
 * A role without an entry here does nothing when clicked. The window is null when none has the
 * focus, and the actions on windows are then skipped.
 */
const ACTIONS: Partial<Record<Role, (window: BrowserWindow | null) => void>> = {
  quit: () => app.quit(),
  close: window => window?.close(),
  minimize: window => window?.minimize(),
  togglefullscreen: window => window?.setFullScreen(!window.isFullScreen()),
  reload: window => window?.webContents.reload(),
  forceReload: window => window?.webContents.reloadIgnoringCache(),
  toggleDevTools: window => window?.webContents.toggleDevTools(),
  resetZoom: window => window?.webContents.setZoomLevel(0),
  zoomIn: window => window?.webContents.setZoomLevel(window.webContents.getZoomLevel() + 0.5),
  zoomOut: window => window?.webContents.setZoomLevel(window.webContents.getZoomLevel() - 0.5),
}

/**
 * Clicks and submenus use the classes of this module, so Electron's own types for them are left
 * out.
 */
interface ItemOptions extends Omit<MenuItemConstructorOptions, 'click' | 'submenu'> {
  click?: (item: MenuItem, window: BrowserWindow | undefined, event: object) => void
  submenu?: ItemOptions[] | Menu
}

type SupportedItemProperty = 'id' | 'label' | 'type' | 'enabled' | 'visible' | 'checked'

export class MenuItem implements Pick<ElectronMenuItem, SupportedItemProperty> {
  readonly id: string
  readonly type: ElectronMenuItem['type']
  readonly role: Role | undefined
  readonly accelerator: ItemOptions['accelerator']
  readonly submenu: Menu | undefined
  readonly label: string
  enabled: boolean
  visible: boolean
  /** The radio items of the same menu, of which one is checked. */
  group: MenuItem[] = []
  #checked: boolean
  readonly #onClick: ItemOptions['click']

  constructor(options: ItemOptions) {
    const { role, submenu } = options
    this.role = role
    // A template is built recursively into a new menu, while a finished `Menu` is used as it is
    // and stays shared with the caller.
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : submenu
    this.type = options.type ?? (this.submenu ? 'submenu' : 'normal')
    // An explicit label wins over the one of the role, even if it is empty.
    this.label = options.label ?? (role ? getRoleLabel(role) : '')
    this.id = options.id ?? ''
    this.accelerator = options.accelerator
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.#checked = options.checked ?? false
    this.#onClick = options.click
  }

  get checked(): boolean {
    return this.#checked
  }
  set checked(checked: boolean) {
    // Assigning to a radio item checks it and unchecks the rest of its group, whatever the
    // assigned value is. The loop writes the private field because the setter would call itself
    // again for each item. The group is filled by `Menu.append`; until then it is empty and the
    // assignment has no effect.
    if (this.type === 'radio') for (const item of this.group) item.#checked = item === this
    else this.#checked = checked
  }

  /** Simulates a click of the user. Changes the check mark even if the program doesn't handle clicks on this item. */
  click(): void {
    if (!this.enabled || !this.visible) return
    // The mark changes before the handler runs, so the handler reads the new state. A checked
    // radio item stays checked, since its setter ignores the false passed here.
    if (this.type === 'checkbox' || this.type === 'radio') this.checked = !this.#checked
    const window = BrowserWindow.getFocusedWindow()
    // A click handler replaces the action of the role: an item with the role `quit` and its own
    // handler doesn't quit by itself.
    if (this.#onClick) this.#onClick(this, window ?? undefined, {})
    else if (this.role) ACTIONS[this.role]?.(window)
  }
}

type SupportedMenuFunction = 'popup' | 'closePopup'

export class Menu implements Pick<ElectronMenu, SupportedMenuFunction> {
  static #application: Menu | null = null
  /** The open context menu. */
  static open: Menu | undefined

  static buildFromTemplate(template: ItemOptions[]): Menu {
    const menu = new Menu()
    for (const options of template) menu.append(new MenuItem(options))
    return menu
  }
  static setApplicationMenu(menu: Menu | null): void {
    Menu.#application = menu
  }
  static getApplicationMenu(): Menu | null {
    return Menu.#application
  }

  readonly items: MenuItem[] = []

  append(item: MenuItem): void {
    this.items.push(item)
    // All radio items of a menu form one group, even with other items between them. The group is
    // rebuilt on each call so that earlier items learn about the new one: after adding A and then
    // B, both hold [A, B].
    const group = this.items.filter(({ type }) => type === 'radio')
    for (const member of group) member.group = group
  }
  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      // The search goes depth first and in menu order, so the first of several items with the same
      // id wins. An item is compared before its submenu is searched.
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id)
      if (found) return found
    }
    return null
  }
  popup(): void {
    // There is one slot for all menus, so opening a menu replaces the one that was open.
    Menu.open = this
  }
  closePopup(): void {
    Menu.open = undefined
  }
}

function getRoleLabel(role: Role): string {
  // A space goes before each capital, and the first letter is then raised: `selectAll` becomes
  // `select All` and finally `Select All`. `words` is one string, so `words[0]` is a letter. An
  // entry in `LABELS` takes precedence.
  const words = role.replace(/([A-Z])/g, ' $1')
  return LABELS[role] ?? `${words[0]?.toUpperCase()}${words.slice(1)}`
}
