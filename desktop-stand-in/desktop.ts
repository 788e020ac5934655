// Replaces Electron's modules for the clipboard, shortcuts, notifications and settings of the system. Tests read and
// change their state.
import { EventEmitter } from 'node:events'
import type {
  Clipboard,
  Notification as ElectronNotification,
  GlobalShortcut,
  NativeTheme,
  NotificationConstructorOptions,
  Shell,
  SystemPreferences,
} from 'electron'
import { sendToLauncher } from './launcher-messages'

// --- clipboard --------------------------------------------------------------------------------------------

let clipboardText = ''

export const clipboard = {
  readText: async () => clipboardText,
  // The text is stored before the promise is returned, so a read started right after this call
  // sees it even if nobody awaits the write.
  writeText: async (text: string) => {
    clipboardText = text
  },
  clear: () => {
    clipboardText = ''
  },
} satisfies Pick<Clipboard, 'readText' | 'writeText' | 'clear'>

// --- shortcuts --------------------------------------------------------------------------------------------

const MODIFIERS = /^(Command|Cmd|Control|Ctrl|CommandOrControl|CmdOrCtrl|Alt|Option|AltGr|Shift|Super|Meta)$/i
/**
 * The class `[!-~]` accepts one printable ASCII character other than the space, which has to be
 * written as `Space`. Function keys run from F1 to F24.
 */
const KEYS =
  /^([!-~]|F([1-9]|1\d|2[0-4])|Plus|Space|Tab|Capslock|Numlock|Scrolllock|Backspace|Delete|Insert|Return|Enter|Up|Down|Left|Right|Home|End|PageUp|PageDown|Escape|Esc|VolumeUp|VolumeDown|VolumeMute|MediaNextTrack|MediaPreviousTrack|MediaStop|MediaPlayPause|PrintScreen|num(\d|dec|add|sub|mult|div))$/i

export const shortcuts = {
  registered: new Map<string, () => void>(),
  /** The shortcuts that another program has registered. */
  taken: new Set<string>(),
}

export const globalShortcut = {
  // Throws if the accelerator is malformed, but returns false if it is occupied. In that case the
  // callback registered earlier stays in place.
  register: (accelerator: string, callback: () => void) => {
    const keys = accelerator.split('+')
    // The last part is the key and the rest are modifiers: `Ctrl+Shift+K` gives `K` and [`Ctrl`,
    // `Shift`]. `Ctrl++` ends in an empty part, which fails the test below, so the plus key must
    // be written as `Plus`. An empty accelerator fails in the same way.
    const key = keys.pop() ?? ''
    if (!KEYS.test(key) || !keys.every(name => MODIFIERS.test(name))) {
      throw new TypeError(`Error processing argument at index 0, conversion failure from ${accelerator}`)
    }
    if (shortcuts.taken.has(accelerator) || shortcuts.registered.has(accelerator)) return false
    shortcuts.registered.set(accelerator, callback)
    return true
  },
  isRegistered: (accelerator: string) => shortcuts.registered.has(accelerator),
  unregister: (accelerator: string) => {
    shortcuts.registered.delete(accelerator)
  },
  unregisterAll: () => shortcuts.registered.clear(),
} satisfies Pick<GlobalShortcut, 'register' | 'isRegistered' | 'unregister' | 'unregisterAll'>

// --- links ------------------------------------------------------------------------------------------------

export const shell = {
  openExternal: async (url: string) => {
    // The function is async, so the caller gets a rejected promise, and the launcher receives no
    // message. A relative address such as `help.html` can't be parsed without a base.
    if (!URL.canParse(url)) throw new Error('Invalid URL')
    sendToLauncher({ kind: 'open', url })
  },
  beep: () => undefined,
} satisfies Pick<Shell, 'openExternal' | 'beep'>

// --- updates ----------------------------------------------------------------------------------------------

/** Update libraries listen to the events of this object. */
export const autoUpdater = new EventEmitter()

// --- system settings --------------------------------------------------------------------------------------

export const simulatedSystemSettings = {
  /** The permission for each kind of device. It is also the response of the user when the program asks. */
  access: { microphone: 'granted', camera: 'denied' } as Record<
    'microphone' | 'camera',
    'granted' | 'denied' | 'not-determined'
  >,
  isDark: false,
}

export const systemPreferences = {
  // The screen has no entry in `access`, so its answer is fixed.
  getMediaAccessStatus: device => (device === 'screen' ? 'denied' : simulatedSystemSettings.access[device]),
  // Asking changes no state: `not-determined` resolves to false and is still `not-determined`
  // afterwards.
  askForMediaAccess: async device => simulatedSystemSettings.access[device] === 'granted',
} satisfies Pick<SystemPreferences, 'getMediaAccessStatus' | 'askForMediaAccess'>

class Theme extends EventEmitter implements Pick<NativeTheme, 'themeSource' | 'shouldUseDarkColors'> {
  #source: NativeTheme['themeSource'] = 'system'

  get themeSource() {
    return this.#source
  }
  set themeSource(source) {
    // The source must change before the event, because listeners read `shouldUseDarkColors` while
    // it is emitted. The event also follows when the same value is assigned again.
    this.#source = source
    this.emit('updated')
  }
  get shouldUseDarkColors() {
    // The system setting counts only while the source is `system`. With `isDark` true, the source
    // `light` still gives false.
    return this.#source === 'system' ? simulatedSystemSettings.isDark : this.#source === 'dark'
  }
}

export const nativeTheme = new Theme()

// --- notifications ----------------------------------------------------------------------------------------

export const notifications = new Set<Notification>()

export class Notification
  extends EventEmitter
  implements Pick<ElectronNotification, 'title' | 'body' | 'show' | 'close'>
{
  static isSupported = () => true
  title: string
  body: string

  constructor({ title = '', body = '' }: NotificationConstructorOptions = {}) {
    super()
    this.title = title
    this.body = body
  }

  show(): void {
    // A second call keeps a single entry in the set but emits `show` again.
    notifications.add(this)
    this.emit('show', {})
  }
  close(): void {
    // Only a notification that is still in the set emits `close`, so closing it twice, or before
    // it was shown, emits nothing. It leaves the set before listeners run.
    if (notifications.delete(this)) this.emit('close', {})
  }
}
