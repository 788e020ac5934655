// Updates of the desktop app: their progress, required updates, release channels and the changelog.
import {
  createNullableTypeGuard,
  createObjectTypeGuard,
  createOneOfTypeGuard,
  isFiniteNumber,
  isNonEmptyString,
  isString,
} from './checks'
import { defineMessageToPage, defineMessageToShell, defineRequestToShell } from './message'

export interface RequiredUpdateAlert {
  title: string
  body: string
}

/** An available release. */
export interface AppUpdateInfo {
  version: string
  releaseDate?: string
}

export interface AppUpdateProgress {
  /** From 0 to 100. */
  percent: number
  transferred: number
  total: number
  bytesPerSecond: number
}

export interface AppUpdateFailure {
  name: string
  message: string
}

/** Whether the running version must or should be updated. */
export interface UpdateRequirement {
  level: 'none' | 'recommended' | 'required'
  currentVersion: string
  recommendedVersion: string | null
  minimumVersion: string | null
  /** The day on which the recommended update becomes required, as `YYYY-MM-DD`. */
  requiredBy: string | null
  /** Address of the complete installer, for a manual installation. */
  downloadUrl: string | null
  /**
   * Increases with every change. Responses and messages may arrive in the wrong order: the highest number is current.
   */
  revision: number
}

/** Whether this account lacks write access to the folder of the app, and an article that explains how to fix that. */
export interface InstallPermission {
  missing: boolean
  helpUrl: string
}

export type UpdateQuitReason = 'quit' | 'restart_to_update' | 'channel_switch'

/** The last step that the installer has recorded, or why it is unknown. */
export type InstallerStatus = 'installed' | 'started' | 'not_started' | 'not_recorded' | 'unreadable'

/** Whether an update was installed while the app was closed, and how that was attempted. */
export interface LastInstallOutcome {
  status: 'applied' | 'not_applied'
  fromVersion: string
  toVersion: string
  runningVersion: string
  attemptedAt: string
  quitReason: UpdateQuitReason | null
  elevationRequired: boolean | null
  userIsAdmin: boolean | null
  installerResult: InstallerStatus | null
}

export interface ReleaseChannel {
  /** The identifier of the channel in requests. */
  name: string
  displayName: string
  internalOnly: boolean
  risk: 'low' | 'medium' | 'high'
  /** The folder in the bucket that contains the releases of the channel. */
  s3Path: string
  description: string
}

export interface ChannelSwitchResult {
  success: boolean
  /** Only set by `channels:switch`: whether the channel has changed, so that the app must restart. */
  needsRestart?: boolean
  error?: string
}

export interface ChannelValidation {
  exists: boolean
  version: string | null
}

export interface UpdaterConfiguration {
  currentVersion: string
  channel: string
  s3Path: string
  allowDowngrade: boolean
  buildType: string
  settingsChannel: string
}

export interface ChannelDebugInfo {
  buildType: string
  currentChannel: string
  lastSwitched: string | null
}

export interface ChangelogRelease {
  version: string
  published_at?: string | null
  /** Markdown. */
  body?: string | null
}

export interface ChangelogHistory {
  /** The newest first. */
  releases: ChangelogRelease[]
}

export const messagesToShell = {
  'required-update-alert': defineMessageToShell<[alert: RequiredUpdateAlert]>(
    'main',
    createObjectTypeGuard<RequiredUpdateAlert>({ title: isAlertText, body: isAlertText }),
  ),
  'updates:check': defineMessageToShell('main'),
  'updates:check-ignoring-install-permission': defineMessageToShell('main'),
  /** Installs the downloaded update and restarts the app. */
  'updates:quit-and-install': defineMessageToShell('main'),
  /** Blocks all checks for updates, while the user selects a release channel. */
  'updates:block': defineMessageToShell('main'),
  'updates:unblock': defineMessageToShell('main'),
}

export const requestsToShell = {
  /** The result of the last update. Only the first response after a start contains it; null if there is none. */
  'updates:get-last-outcome': defineRequestToShell<LastInstallOutcome | null>('main'),
  'updates:get-requirement': defineRequestToShell<UpdateRequirement | null>('main'),
  'updates:get-install-permission': defineRequestToShell<InstallPermission | null>('main'),

  'channels:get-current': defineRequestToShell<string>('any'),
  'channels:get-build-env': defineRequestToShell<string>('any'),
  'channels:get-available': defineRequestToShell<ReleaseChannel[]>('any'),
  /** Stores the channel. Its release is installed after a restart. */
  'channels:switch': defineRequestToShell<ChannelSwitchResult, [channel: string]>('main', isNonEmptyString),
  /**
   * Installs the release of the channel and restarts the app. If that succeeds, the page rarely lives to see the
   * response.
   */
  'channels:switch-with-update': defineRequestToShell<ChannelSwitchResult, [channel: string]>(
    'main',
    isNonEmptyString,
  ),
  'channels:restart-app': defineRequestToShell<void>('main'),
  'channels:get-updater-status': defineRequestToShell<UpdaterConfiguration>('any'),
  'channels:validate': defineRequestToShell<ChannelValidation, [channel: string]>('any', isNonEmptyString),
  'channels:get-version': defineRequestToShell<string | null, [channel: string]>('any', isNonEmptyString),
  'channels:get-debug-info': defineRequestToShell<ChannelDebugInfo>('any'),

  /** The changelog of all releases; null if it is unavailable. */
  'changelog:fetch-history': defineRequestToShell<ChangelogHistory | null>('any'),
  /** The changelog of the running release; null if it is unavailable. */
  'changelog:fetch-for-viewing': defineRequestToShell<ChangelogRelease | null>('any'),
}

const isUpdateInfo = createObjectTypeGuard<AppUpdateInfo>({ version: isString })
const isFailure = createObjectTypeGuard<AppUpdateFailure>({ name: isString, message: isString })

/** Messages to the page of the main window. */
export const messagesToPages = {
  'update:checking': defineMessageToPage(),
  /** The download starts automatically. */
  'update:available': defineMessageToPage<[update: AppUpdateInfo]>(isUpdateInfo),
  'update:download-progress': defineMessageToPage<[progress: AppUpdateProgress]>(
    createObjectTypeGuard<AppUpdateProgress>({ percent: isFiniteNumber }),
  ),
  'update:downloaded': defineMessageToPage<[update: AppUpdateInfo]>(isUpdateInfo),
  'update:not-available': defineMessageToPage(),
  /** `text` describes the failure. It may be empty. */
  'update:error': defineMessageToPage<[failure: AppUpdateFailure, text: string]>(isFailure, isString),
  /** Updates have failed repeatedly. `downloadUrl` is the installer for a manual installation. */
  'update:blocked': defineMessageToPage<
    [failure: AppUpdateFailure, text: string, downloadUrl: string | null]
  >(isFailure, isString, createNullableTypeGuard(isString)),
  'update:requirement': defineMessageToPage<[requirement: UpdateRequirement]>(
    createObjectTypeGuard<UpdateRequirement>({
      level: createOneOfTypeGuard('none', 'recommended', 'required'),
      revision: isFiniteNumber,
    }),
  ),
  'update:permission-required': defineMessageToPage<[helpUrl: string]>(isString),
}

function isAlertText(value: unknown): value is string {
  return isString(value) && value.trim() !== '' && value.length <= 300
}
