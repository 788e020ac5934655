// The object that lets a page send messages to the shell and receive them.
import type {
  MessageToPageName,
  MessageToPageValues,
  MessageToShellName,
  MessageToShellValues,
  RequestToShellName,
  RequestToShellResult,
  RequestToShellValues,
} from './all-messages'
import type { RemoteParty } from './desk-phones'
import type { WindowAnchor } from './popup-window'
import type { SharedVariableName, SharedVariableValue } from './shared-variables'
import type {
  ChannelDebugInfo,
  ChannelSwitchResult,
  ChannelValidation,
  InstallPermission,
  LastInstallOutcome,
  ReleaseChannel,
  RequiredUpdateAlert,
  UpdateRequirement,
  UpdaterConfiguration,
} from './updates'

/** The name of the property of `window` that contains the bridge. Browsers don't have this property. */
export const SHELL_BRIDGE_NAME = 'vantri'

/** The interface of the shell for pages. Methods that add a listener return a function that removes it. */
export interface WindowBridge {
  send<Name extends MessageToShellName>(name: Name, ...values: MessageToShellValues<Name>): void
  /** Rejects if the shell fails to handle the request. */
  invoke<Name extends RequestToShellName>(
    name: Name,
    ...values: RequestToShellValues<Name>
  ): Promise<RequestToShellResult<Name>>
  /** The first argument of the listener is an empty event. */
  on<Name extends MessageToPageName>(name: Name, listener: MessageEventListener<Name>): () => void
  once<Name extends MessageToPageName>(name: Name, listener: MessageEventListener<Name>): () => void
  removeAllListeners(name: MessageToPageName): void
  arch: string
  osPlatform: string
  osVersion?: string
  getPartnerId(): Promise<string | null>
  /** Adds a listener and removes all others of this message, however they were added. */
  receive<Name extends MessageToPageName>(name: Name, listener: MessageListener<Name>): () => void
  yealinkDevice: {
    callMuteChanged(isMuted: boolean, call: number): void
    callHoldChanged(isOnHold: boolean, call: number, remoteParty: RemoteParty): void
    callStarted(call: number): void
    callTerminated(call: number): void
    incomingCall(call: number, remoteParty: RemoteParty): void
    outboundCall(call: number, remoteParty: RemoteParty): void
    callRinging(isRinging: boolean, call: number): void
    reset(): void
  }
  popupWindow: {
    sendCallPopSetting(text: string): void
    setPosition(anchor: WindowAnchor): void
  }
  clipboard: { writeText(text: string): void }
  updates: {
    check(): void
    checkIgnoringInstallPermission(): void
    quitAndInstall(): void
    getLastOutcome(): Promise<LastInstallOutcome | null>
    getRequirement(): Promise<UpdateRequirement | null>
    alertRequired(alert: RequiredUpdateAlert): void
    getInstallPermission(): Promise<InstallPermission | null>
  }
  sharedVariables: {
    setValue<Name extends SharedVariableName>(name: Name, value: SharedVariableValue<Name>): void
    subscribe<Name extends SharedVariableName>(
      name: Name,
      listener: (value: SharedVariableValue<Name>) => void,
    ): () => void
    getValue<Name extends SharedVariableName>(name: Name): Promise<SharedVariableValue<Name>>
  }
  hotKeys: {
    sendSetGlobalPhoneHotkey(accelerator: string): void
    sendRemoveGlobalPhoneHotkey(accelerator: string): void
  }
  channels: {
    getCurrentChannel(): Promise<string>
    getBuildEnv(): Promise<string>
    getAvailableChannels(): Promise<ReleaseChannel[]>
    switchChannel(name: string): Promise<ChannelSwitchResult>
    switchChannelWithUpdate(name: string): Promise<ChannelSwitchResult>
    restartApp(): Promise<void>
    getUpdaterStatus(): Promise<UpdaterConfiguration>
    validateChannel(name: string): Promise<ChannelValidation>
    getChannelVersion(name: string): Promise<string | null>
    getDebugInfo(): Promise<ChannelDebugInfo>
  }
}

type MessageListener<Name extends MessageToPageName> = (...values: MessageToPageValues<Name>) => void
type MessageEventListener<Name extends MessageToPageName> = (
  event: unknown,
  ...values: MessageToPageValues<Name>
) => void
