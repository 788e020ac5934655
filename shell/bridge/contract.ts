// What the shell and the pages of its windows tell each other: every message with its name, the checks of its
// values and, for a question, its answer. Both sides take their types from these tables.

/** Under this name a page finds the bridge; a browser has none. */
export const BRIDGE_NAME = 'vantri'

/** What the popup asks of a call. The shell passes it on to the main window, which has the calls. */
export const popupCallActions = {
  'popup-answer-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-answer-call-with-hold': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-answer-call-with-end': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-answer-call-with-park': notice<[target?: string, callUuid?: string]>(
    isMissingOr(isText),
    isMissingOr(isText),
  ),
  'popup-reject-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-park-call': notice<[target?: string, callUuid?: string]>(isMissingOr(isText), isMissingOr(isText)),
  'popup-hold-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-resume-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-end-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-switch-call': notice<[callUuid?: string]>(isMissingOr(isText)),
  'popup-dismiss-call': notice<[callUuid: string]>(isFilledText),
}

/** What a page tells the shell. */
export const pageNotices = {
  ...popupCallActions,

  'show-popup-window': notice(),
  'hide-popup-window': notice(),
  'toggle-popup-window': notice(),
  'change-popup-dimensions': notice<[size: WindowSize]>(isSize),
  'save-popup-dimensions': notice<[size: WindowSize]>(isSize),
  'set-popup-position': notice<[anchor: WindowAnchor]>(isAnchor),
  /** A JSON text with `callPopEnabled` (on unless false) and `leanPopup`. */
  'popup-settings': notice<[text: string]>(isText),

  /** Brings the main window forward and then tells it the notice, if one is named. */
  'focus-main-window': notice<[notice?: ShellNotice, value?: unknown]>(
    isMissingOr(isShellNotice),
    isAnything,
  ),
  'open-external-url': notice<[url: string]>(isFilledText),
  'write-clipboard-text': notice<[text: string]>(isText),
  'open-devtools': notice(),

  'update-menus-after-auth': notice<[choice: MenuChoice]>(
    isRecord<MenuChoice>({ enableAuthedMenuItems: isFlag }),
  ),
  'color-mode-changed': notice<[mode: ColorMode]>(isColorMode),
  'required-update-alert': notice<[alert: RequiredUpdateAlert]>(
    isRecord<RequiredUpdateAlert>({ title: isAlertText, body: isAlertText }),
  ),

  /** The experiments of the user as JSON text, the answer to the shell's notice of the same name. */
  'global-copy-number-hotkey': notice<[experiments: string]>(isText),
  'set-copy-number-hotkey': notice<[accelerator: string]>(isFilledText),
  'remove-copy-number-hotkey': notice<[accelerator: string]>(isFilledText),

  'yealink-web-reset': notice(),
  'yealink-web-incoming-call': notice<[call: number, caller: Caller]>(isDeviceCall, isCaller),
  'yealink-web-outbound-call': notice<[call: number, caller: Caller]>(isDeviceCall, isCaller),
  'yealink-web-call-ringing': notice<[isRinging: boolean, call: number]>(isFlag, isDeviceCall),
  'yealink-web-call-started': notice<[call: number]>(isDeviceCall),
  'yealink-web-call-hold-changed': notice<[isOnHold: boolean, call: number, caller: Caller]>(
    isFlag,
    isDeviceCall,
    isCaller,
  ),
  'yealink-web-call-mute-changed': notice<[isMuted: boolean, call: number]>(isFlag, isDeviceCall),
  'yealink-web-call-terminated': notice<[call: number]>(isDeviceCall),
}

/** What a page asks the shell. */
export const pageRequests = {
  'get-partner-id': request<string | null>(),
  /** Whether a shell built for another processor runs translated. */
  'is-translated': request<boolean>(),
  'is-telemetry-disabled': request<boolean>(),
  'get-main-is-focused': request<boolean>(),
  'get-popup-window-height': request<number>(),
  /** Epoch milliseconds; null when no server could tell. */
  'get-server-time': request<number | null>(),
  /** The link that the app was started with, for the main window and once. */
  'deep-link:take-launch-url': request<string | null>(),
  'channels:get-current': request<string>(),
  'channels:get-build-env': request<string>(),
  /** What each release has brought, and what this one has; null when that cannot be had. */
  'changelog:fetch-history': request<ChangelogHistory | null>(),
  'changelog:fetch-for-viewing': request<ChangelogRelease | null>(),
}

/** What the shell tells a page. */
export const shellNotices = {
  ...popupCallActions,
  'end-all-softphone-calls': notice(),

  'deep-link': notice<[link: string]>(isText),
  'open-settings': notice(),
  'open-messages': notice<[place?: MessagesPlace]>(
    isMissingOr(isRecord<MessagesPlace>({ threadId: isThreadId })),
  ),
  'set-color-mode': notice<[mode: ColorMode]>(isColorMode),
  'shell-log': notice<[line: string]>(isText),

  /** Asks the main window for its notice of the same name. */
  'popup-settings': notice(),
  'change-popup-dimensions': notice(),
  'set-popup-dimensions-in-localstorage': notice<[size: WindowSize]>(isSize),

  /** Asks the main window for its notice of the same name. */
  'global-copy-number-hotkey': notice(),
  'global-copy-number-hotkey-result': notice<[result: 'success' | 'error']>(isOneOf('success', 'error')),

  'yealink-device-attached': notice(),
  'yealink-device-btn-press': notice<[button: number, value: unknown]>(isNumber, isAnything),
  'yealink-device-call-action': notice<[call: number, action: number]>(isNumber, isNumber),
}

/** The live values that all windows see alike. The shell keeps them and tells every change. */
export const sharedVariables = {
  MessageQueue: isListOf(isRecord<QueuedText>({})),
  CallList: isListOf(
    isRecord<PhoneCall>({ callUuid: isText, status: isText, direction: isText, callSource: isText }),
  ),
  /** No list until the main window has written one: read anything else as empty. */
  ParkingLots: isListOrRecord<ParkingSpot>,
  HybridCallState: isRecord<object>({}),
  SipConnected: isFlag,
  ActiveCallUuid: isNullOr(isText),
  PendingInvitationUuid: isNullOr(isText),
  IsAtMaxCallLimit: isFlag,
  CallAnnouncement: isNullOr(isRecord<CallAnnouncement>({ id: isText, message: isText, sentAt: isNumber })),
  /** The list leaves out unanswered calls, because the user doesn't want to be disturbed. */
  CallListHidesRinging: isFlag,
}

/** Carries a new value to the shell, and from there to every window. */
export const nameVariableNotice = (name: string) => `shared-variable:${name}`
export const nameVariableRequest = (name: string) => `shared-variable:${name}:get`

// --- the bridge -------------------------------------------------------------------------------------------

/** What the shell offers its pages. Whoever listens gets a function that ends it. */
export interface WindowBridge {
  send<Name extends PageNotice>(name: Name, ...values: NoticeValues<Name>): void
  /** Fails when the shell cannot answer. */
  invoke<Name extends PageRequest>(name: Name, ...values: RequestValues<Name>): Promise<Answer<Name>>
  /** The listener gets an event first; it says nothing. */
  on<Name extends ShellNotice>(name: Name, listener: RawListener<Name>): () => void
  once<Name extends ShellNotice>(name: Name, listener: RawListener<Name>): () => void
  removeAllListeners(name: ShellNotice): void
  arch: string
  osPlatform: string
  osVersion?: string
  getPartnerId(): Promise<string | null>
  /** Takes the notice over: whoever listened to it before, in any way, no longer does. */
  receive<Name extends ShellNotice>(name: Name, listener: NoticeListener<Name>): () => void
  yealinkDevice: {
    callMuteChanged(isMuted: boolean, call: number): void
    callHoldChanged(isOnHold: boolean, call: number, caller: Caller): void
    callStarted(call: number): void
    callTerminated(call: number): void
    incomingCall(call: number, caller: Caller): void
    outboundCall(call: number, caller: Caller): void
    callRinging(isRinging: boolean, call: number): void
    reset(): void
  }
  popupWindow: {
    sendCallPopSetting(text: string): void
    setPosition(anchor: WindowAnchor): void
  }
  clipboard: { writeText(text: string): void }
  updates: { alertRequired(alert: RequiredUpdateAlert): void }
  sharedVariables: {
    setValue<Name extends SharedVariable>(name: Name, value: SharedValue<Name>): void
    subscribe<Name extends SharedVariable>(
      name: Name,
      listener: (value: SharedValue<Name>) => void,
    ): () => void
    getValue<Name extends SharedVariable>(name: Name): Promise<SharedValue<Name>>
  }
  hotKeys: {
    sendSetGlobalPhoneHotkey(accelerator: string): void
    sendRemoveGlobalPhoneHotkey(accelerator: string): void
  }
  channels: {
    getCurrentChannel(): Promise<string>
    getBuildEnv(): Promise<string>
  }
}

export type PageNotice = keyof typeof pageNotices
export type PageRequest = keyof typeof pageRequests
export type ShellNotice = keyof typeof shellNotices
export type SharedVariable = keyof typeof sharedVariables

export type NoticeValues<Name extends PageNotice> = ValuesOf<(typeof pageNotices)[Name]>
export type RequestValues<Name extends PageRequest> = ValuesOf<(typeof pageRequests)[Name]>
export type Answer<Name extends PageRequest> = AnswerOf<(typeof pageRequests)[Name]>
export type ShellValues<Name extends ShellNotice> = ValuesOf<(typeof shellNotices)[Name]>
export type SharedValues = {
  [Name in SharedVariable]: (typeof sharedVariables)[Name] extends Check<infer Value> ? Value : never
}
export type SharedValue<Name extends SharedVariable> = SharedValues[Name]

type NoticeListener<Name extends ShellNotice> = (...values: ShellValues<Name>) => void
type RawListener<Name extends ShellNotice> = (event: unknown, ...values: ShellValues<Name>) => void

// --- the values -------------------------------------------------------------------------------------------

export type CallStatus = 'INITIAL' | 'CONNECTING' | 'RINGING' | 'CONNECTED' | 'ENDING_CALL' | 'ENDED'
/** Whether a call is the app's own or only seen on a desk phone. */
type CallSource = 'softphone' | 'deskphone'

export interface PhoneCall {
  /** The same for the softphone and the desk phone, so that a call known from both is one. */
  callUuid: string
  status: CallStatus
  /** The number on the other end. */
  number: string
  name: string | null
  /** When an inbound call was first listed, or an outbound one was answered. */
  startTime: Date | null
  isOnHold: boolean
  /** A request to hold or resume is on its way. */
  isHoldPending?: boolean
  isMuted: boolean
  callSource: CallSource
  direction: 'inbound' | 'outbound'
  isPageOrIntercom?: boolean
  /** The call fetches a parked one. */
  isUnparked?: boolean
  /** Exactly as the invitation gave it. */
  sipCallerId?: { number: string | null; name: string | null }
  contactInfo?: CallContact
  /** The number of the office that was dialled, and the extension that rings. */
  destinationNumber?: string
  extensionNumber?: string
  extensionName?: string
  /** A preview of the popup: nobody is on the line. */
  isExample?: boolean
}

/** The caller's contact, as a desk phone's call brings it. */
export interface CallContact {
  version: number
  phone_number: string
  contact_external_id: string
  /** Of version 2. */
  full_name?: string
  given_name?: string
  preferred_name?: string
  /** The practice software that knows the contact, the one that counts first. */
  sources?: { id: number }[]
  external_identifiers?: ExternalIdentifier[]
  /** Of the other versions. */
  name?: { full: string; first?: string; preferred?: string }
  [field: string]: unknown
}

/** How one source of contacts knows a patient. */
export interface ExternalIdentifier {
  source_fk_id: number
  contact_status?: string | null
  external_id_value?: string | null
  patient_display_id?: string | null
  [field: string]: unknown
}

/** A message thread as it was when its latest text came in. */
export interface QueuedText {
  /** The latest message's id, or the thread's own when it has no message. */
  _id: string
  type: 'message'
  id: number
  message_group_id: number
  name: string | null
  external_phone_number: string
  unread_message_count: number
  latest_message: { id: number; body: string; direction: string; created_at: string } | null
  created_at: string
  updated_at: string
}

interface ParkingSpot {
  id: number
  label: string
  defaultLabel: string
  targetNumber: string
  presence?: string
}

/** Said by the popup while the main window is in the background. */
interface CallAnnouncement {
  id: string
  message: string
  /** Epoch milliseconds. */
  sentAt: number
}

/** The other end of a call, as a desk phone shows it. */
export interface Caller {
  name: string
  number: string
}

export interface RequiredUpdateAlert {
  title: string
  body: string
}

export interface ChangelogRelease {
  version: string
  published_at: string
  /** Markdown. */
  body: string
}

export interface ChangelogHistory {
  /** The newest first. */
  releases: ChangelogRelease[]
}

interface MenuChoice {
  enableAuthedMenuItems: boolean
}

interface MessagesPlace {
  threadId: number | string
}

export interface WindowSize {
  width: number
  height: number
}

export type ColorMode = 'light' | 'dark' | 'system'

export const WINDOW_ANCHORS = [
  'topLeft',
  'topCenter',
  'topRight',
  'leftCenter',
  'center',
  'rightCenter',
  'bottomLeft',
  'bottomCenter',
  'bottomRight',
] as const
export type WindowAnchor = (typeof WINDOW_ANCHORS)[number]

// --- checks -----------------------------------------------------------------------------------------------
// Functions throughout, so that the tables above can use them.

type Check<Value> = (value: unknown) => value is Value
interface Message<Values extends unknown[], Reply = never> {
  checks: Check<unknown>[]
  /** Known to the compiler alone. */
  types?: { values: Values; answer: Reply }
}
type ValuesOf<Entry> = Entry extends Message<infer Values, unknown> ? Values : never
type AnswerOf<Entry> = Entry extends Message<unknown[], infer Reply> ? Reply : never

/** The values as the message has them; none when one of them isn't what it should be. */
export function readValues<Entry extends Message<unknown[], unknown>>(
  { checks }: Entry,
  values: unknown[],
): ValuesOf<Entry> | undefined {
  const taken: unknown = values.slice(0, checks.length)
  const isRight = (_taken: unknown): _taken is ValuesOf<Entry> =>
    checks.every((check, index) => check(values[index]))
  return isRight(taken) ? taken : undefined
}

export function isSharedValue<Name extends SharedVariable>(
  name: Name,
  value: unknown,
): value is SharedValue<Name> {
  return sharedVariables[name](value)
}

/** The names of a table above, for whoever treats all of its messages alike. */
export function listNames<Table extends object>(table: Table): Extract<keyof Table, string>[] {
  const names: Extract<keyof Table, string>[] = []
  for (const name in table) names.push(name)
  return names
}

function notice<Values extends unknown[] = []>(
  ...checks: { [Index in keyof Values]-?: Check<Values[Index]> }
): Message<Values> {
  return { checks }
}

function request<Reply, Values extends unknown[] = []>(
  ...checks: { [Index in keyof Values]-?: Check<Values[Index]> }
): Message<Values, Reply> {
  return { checks }
}

function isAnything(_value: unknown): _value is unknown {
  return true
}

function isText(value: unknown): value is string {
  return typeof value === 'string'
}

function isFilledText(value: unknown): value is string {
  return isText(value) && value !== ''
}

function isAlertText(value: unknown): value is string {
  return isText(value) && value.trim() !== '' && value.length <= 300
}

function isFlag(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

function isNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

function isShellNotice(value: unknown): value is ShellNotice {
  return isText(value) && Object.hasOwn(shellNotices, value)
}

function isThreadId(value: unknown): value is number | string {
  return isNumber(value) || isText(value)
}

function isDeviceCall(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}

function isMissingOr<Value>(check: Check<Value>) {
  return (value: unknown): value is Value | undefined => value === undefined || check(value)
}

function isNullOr<Value>(check: Check<Value>) {
  return (value: unknown): value is Value | null => value === null || check(value)
}

function isOneOf<Choice extends string>(...choices: Choice[]) {
  return (value: unknown): value is Choice => choices.some(choice => choice === value)
}

function isListOf<Item>(check: Check<Item>) {
  return (value: unknown): value is Item[] => Array.isArray(value) && value.every(check)
}

/** Looks at the fields that the shell itself relies on; the others are the pages' own business. */
function isRecord<Value extends object>(fields: { [Name in keyof Value]?: Check<unknown> }) {
  return (value: unknown): value is Value =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.entries<Check<unknown> | undefined>(fields).every(([name, check]) =>
      check?.(Reflect.get(value, name)),
    )
}

function isListOrRecord<Item>(value: unknown): value is Item[] | Record<string, never> {
  return typeof value === 'object' && value !== null
}

function isSize(value: unknown): value is WindowSize {
  const isLength = (length: unknown): length is number => isNumber(length) && length > 0
  return isRecord<WindowSize>({ width: isLength, height: isLength })(value)
}

function isCaller(value: unknown): value is Caller {
  return isRecord<Caller>({ name: isText, number: isText })(value)
}

function isColorMode(value: unknown): value is ColorMode {
  return isOneOf<ColorMode>('light', 'dark', 'system')(value)
}

function isAnchor(value: unknown): value is WindowAnchor {
  return isOneOf(...WINDOW_ANCHORS)(value)
}
