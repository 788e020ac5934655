// Desk phones and headsets: reports the calls of the main window to them, and their buttons to the main window.
import type {
  MessageToPageName,
  MessageToPageValues,
  MessageToShellName,
  MessageToShellValues,
} from '../bridge/all-messages'
import type { RemoteParty } from '../bridge/desk-phones'
import { logToMainPage } from './log'

/** The part of the vendor's module that the shell uses. */
export interface DeskPhoneModule {
  initSdk(applicationKey: string): Promise<DeskPhoneSdk>
  HidWorkState: { STD_HID: number }
  CallReturn: { CALL_RETRUN_OPERATION_NOT_SUPPORT: number }
}

interface DeskPhoneSdk {
  getSDKVersionAsync(): Promise<string>
  RegEvent(name: 'attach', listener: (device: DeskPhone) => void): void
  disposeAsync(): Promise<unknown>
}

export interface DeskPhone {
  getSupportedFeaturesAsync(): Promise<unknown>
  RegEvent(name: 'btnPress' | 'callAction', listener: (first: number, second: number) => void): void

  setHidWorkingStateAsync(state: number): Promise<unknown>
  setRingAsync(on: boolean): Promise<unknown>
  setOffHookAsync(on: boolean): Promise<unknown>
  setMuteAsync(on: boolean): Promise<unknown>
  setHoldAsync(on: boolean): Promise<unknown>

  incomingCallAsync(call: number, caller: RemoteParty): Promise<unknown>
  outgoingCallAsync(call: number, caller: RemoteParty): Promise<unknown>
  ringBackCallAsync(call: number): Promise<unknown>
  answerCallAsync(call: number): Promise<unknown>
  holdCallAsync(call: number, caller: RemoteParty): Promise<unknown>
  resumeCallAsync(call: number): Promise<unknown>
  muteCallAsync(call: number): Promise<unknown>
  unmuteCallAsync(call: number): Promise<unknown>
  terminateCallAsync(call: number): Promise<unknown>
}

type DeskPhoneMessage = Extract<MessageToShellName, `yealink-web-${string}`>

interface DeskPhoneContext {
  load: () => DeskPhoneModule
  applicationKey: string
  /** Sets the handler for a message of the main window. Replaces an earlier one. */
  registerHandler: <Name extends DeskPhoneMessage>(
    name: Name,
    handler: (...values: MessageToShellValues<Name>) => unknown,
  ) => void
  removeHandler: (name: DeskPhoneMessage) => void
  sendToPage: <Name extends MessageToPageName>(name: Name, ...values: MessageToPageValues<Name>) => void
  report: (error: unknown, details: ErrorDetails) => void
  /** Called if the module can't be loaded. */
  warnOfMissingModule: () => void
}

interface ErrorDetails {
  /** The service groups reports with the same fingerprint. If it is missing, the service chooses the groups. */
  fingerprint?: string[]
  extra?: Record<string, unknown>
}

export class DeskPhones {
  readonly #context: DeskPhoneContext
  #module: DeskPhoneModule | undefined
  #sdk: DeskPhoneSdk | undefined
  readonly #handledMessages = new Set<DeskPhoneMessage>()
  readonly #reportedErrors = new Set<string>()
  /**
   * Counts the devices that have attached. Only the latest one receives the calls, and only its buttons are forwarded.
   */
  #lastAttachment = 0

  constructor(context: DeskPhoneContext) {
    this.#context = context
  }

  /** Loads and starts the vendor's module. Without it, or without a key for it, the app runs without desk phones. */
  async start(): Promise<void> {
    const { applicationKey } = this.#context
    if (!applicationKey) return
    logToMainPage('Initializing Yealink SDK')
    this.#module ??= this.#load()
    if (!this.#module) return
    try {
      this.#sdk = await this.#module.initSdk(applicationKey)
    } catch (error) {
      this.#reportError('initSdk', error)
      return
    }
    logToMainPage('Yealink SDK is initialized')
    this.#logResult(
      'getSDKVersion',
      this.#sdk.getSDKVersionAsync(),
      version => `Found native sdk v${version}`,
    )
    this.#sdk.RegEvent('attach', device => this.#attach(device))
  }

  async stop(): Promise<void> {
    const sdk = this.#sdk
    this.#sdk = undefined
    for (const name of this.#handledMessages) this.#context.removeHandler(name)
    await sdk?.disposeAsync().catch(error => logToMainPage(`Error disposing Yealink SDK: ${error}`))
  }

  #load(): DeskPhoneModule | undefined {
    try {
      return this.#context.load()
    } catch (error) {
      logToMainPage(
        `Failed to load Yealink SDK module: ${error}. Yealink device support will be unavailable.`,
      )
      console.error(error)
      const isMissing = error instanceof Error && 'code' in error && error.code === 'ENOENT'
      this.#context.report(error, {
        ...(isMissing && { fingerprint: ['yealink', 'sdk-load', 'ENOENT'] }),
        extra: { platform: process.platform },
      })
      this.#context.warnOfMissingModule()
      return undefined
    }
  }

  // --- devices --------------------------------------------------------------------------------------------

  async #attach(device: DeskPhone): Promise<void> {
    const { sendToPage } = this.#context
    const attachment = ++this.#lastAttachment
    const isCurrent = () => attachment === this.#lastAttachment
    try {
      this.#logResult(
        'getSupportedFeatures',
        device.getSupportedFeaturesAsync(),
        features => `Supported features: ${JSON.stringify(features)}`,
      )
      this.#watchCalls(device)
      await this.#reset(device)
      device.RegEvent('btnPress', (button, value) => {
        if (!isCurrent()) return
        logToMainPage(`Yealink - btnPress, btnType: ${formatButton(button)}, value: ${value}`)
        sendToPage('yealink-device-btn-press', button, value)
      })
      device.RegEvent('callAction', (call, action) => {
        if (!isCurrent()) return
        logToMainPage(`Yealink - callAction, cid: ${call}, callAction: ${action}`)
        sendToPage('yealink-device-call-action', call, action)
      })
      sendToPage('yealink-device-attached')
    } catch (error) {
      this.#reportError('attach', error)
    }
  }

  #watchCalls(device: DeskPhone): void {
    this.#handleMessage('reset', 'yealink-web-reset', [], () => this.#reset(device))
    this.#handleMessage(
      'callMuteChanged',
      'yealink-web-call-mute-changed',
      ['mute', 'cid'],
      (isMuted, call) => (isMuted ? device.muteCallAsync(call) : device.unmuteCallAsync(call)),
    )
    this.#handleMessage(
      'callHoldChanged',
      'yealink-web-call-hold-changed',
      ['hold', 'cid', 'caller'],
      (isOnHold, call, caller) =>
        isOnHold ? device.holdCallAsync(call, caller) : device.resumeCallAsync(call),
    )
    this.#handleMessage('callStarted', 'yealink-web-call-started', ['cid'], call =>
      device.answerCallAsync(call),
    )
    this.#handleMessage('callTerminated', 'yealink-web-call-terminated', ['cid'], call =>
      device.terminateCallAsync(call),
    )
    // A device stops ringing by itself when it receives the end of the call.
    this.#handleMessage('callRinging', 'yealink-web-call-ringing', ['ringing', 'cid'], (isRinging, call) =>
      isRinging ? device.ringBackCallAsync(call) : undefined,
    )
    this.#handleMessage('incomingCall', 'yealink-web-incoming-call', ['cid', 'caller'], (call, caller) =>
      device.incomingCallAsync(call, caller),
    )
    this.#handleMessage('outboundCall', 'yealink-web-outbound-call', ['cid', 'caller'], (call, caller) =>
      device.outgoingCallAsync(call, caller),
    )
  }

  async #reset(device: DeskPhone): Promise<void> {
    await device.setHidWorkingStateAsync(this.#module?.HidWorkState.STD_HID ?? 0)
    await device.setRingAsync(false)
    await device.setOffHookAsync(false)
    await device.setMuteAsync(false)
    await device.setHoldAsync(false)
  }

  /**
   * Passes a message of the main window to the device. Errors are reported once for each return code, unsupported
   * operations never.
   */
  #handleMessage<Name extends DeskPhoneMessage>(
    operation: string,
    message: Name,
    labels: string[],
    handler: (...values: MessageToShellValues<Name>) => unknown,
  ): void {
    const title = operation.replace(/^./, letter => letter.toUpperCase())
    this.#handledMessages.add(message)
    this.#context.registerHandler(message, async (...values) => {
      const details = values.map((value, index) => `${labels[index]}: ${formatValue(value)}`)
      logToMainPage(`Yealink - ${[title, ...details].join(', ')}`)
      try {
        await handler(...values)
      } catch (error) {
        const code = readReturnCode(error)
        const isUnsupported = code === this.#module?.CallReturn.CALL_RETRUN_OPERATION_NOT_SUPPORT
        const isKnown = code !== undefined && this.#reportedErrors.has(`${operation} ${code}`)
        if (isUnsupported || isKnown) {
          logToMainPage(`Yealink - ${operation} failed: ${error}`)
          return
        }
        if (code !== undefined) this.#reportedErrors.add(`${operation} ${code}`)
        this.#reportError(operation, error, code === undefined ? {} : { call_return_code: code })
      }
    })
  }

  // --- errors ---------------------------------------------------------------------------------------------

  #logResult<Value>(operation: string, response: Promise<Value>, format: (value: Value) => string): void {
    response.then(
      value => logToMainPage(`Yealink - ${format(value)}`),
      error => this.#reportError(operation, error),
    )
  }

  #reportError(operation: string, error: unknown, extra: Record<string, unknown> = {}): void {
    logToMainPage(`Yealink - ${operation} failed: ${error}`)
    this.#context.report(error, { fingerprint: ['yealink', operation], extra })
  }
}

/** The codes of 0 to 9, star and hash. Users type PINs and card numbers with them, and the log leaves the computer. */
const DIGIT_KEYS = { first: 14, last: 25 }

function formatButton(button: number): string {
  return button >= DIGIT_KEYS.first && button <= DIGIT_KEYS.last ? 'a digit' : String(button)
}

/** Formats a value for the log. The names of callers are personal data and stay out of it. */
function formatValue(value: boolean | number | RemoteParty): string {
  return typeof value === 'object' ? value.number : String(value)
}

function readReturnCode(error: unknown): number | undefined {
  const digits = /got native sdk call exception (\d+)/.exec(String(error))?.[1]
  return digits === undefined ? undefined : Number(digits)
}
