// The releases of the desktop app: which one runs, what each has brought, how a newer one comes, and the one that must
// be installed.
import { isFilledText, isNullOr, isNumber, isOneOf, isRecord, isText } from './checks'
import { notice, request, shellNotice } from './message'

export interface RequiredUpdateAlert {
  title: string
  body: string
}

/** What is known of a release that was found. */
export interface UpdateInfo {
  version: string
  releaseDate?: string
}

export interface UpdateProgress {
  /** From 0 to 100. */
  percent: number
  transferred: number
  total: number
  bytesPerSecond: number
}

export interface UpdateFailure {
  name: string
  message: string
}

/** Whether the version that runs may go on. */
export interface UpdateRequirement {
  level: 'none' | 'recommended' | 'required'
  currentVersion: string
  recommendedVersion: string | null
  minimumVersion: string | null
  /** A day, `YYYY-MM-DD`. */
  requiredBy: string | null
  /** Where the whole installer can be had by hand. */
  downloadUrl: string | null
  /** Of two the one with the higher number holds. */
  revision: number
}

/** Whether this account may not write where the app lies; with an article that helps. */
export interface InstallPermission {
  missing: boolean
  helpUrl: string
}

export type UpdateQuitReason = 'quit' | 'restart_to_update' | 'channel_switch' | 'session_end'

/** How far the installer came. */
export type InstallerStatus = 'installed' | 'started' | 'not_started' | 'not_recorded' | 'unreadable'

/** What became of an update that was to be installed while the app was closed. */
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
  /** Its key, by which requests name it. */
  name: string
  displayName: string
  internalOnly: boolean
  risk: 'low' | 'medium' | 'high'
  /** The folder of its releases. */
  s3Path: string
  description: string
}

export interface ChannelSwitchResult {
  success: boolean
  /** Of a plain switch: whether the channel is another one now. */
  needsRestart?: boolean
  error?: string
}

export interface ChannelValidation {
  exists: boolean
  version: string | null
}

export interface UpdaterStatus {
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

export const pageNotices = {
  'required-update-alert': notice<[alert: RequiredUpdateAlert]>(
    'main',
    isRecord<RequiredUpdateAlert>({ title: isAlertText, body: isAlertText }),
  ),
  'updates:check': notice('main'),
  'updates:check-ignoring-install-permission': notice('main'),
  /** Restarts into the update that was downloaded. */
  'updates:quit-and-install': notice('main'),
  /** While somebody chooses a release channel nothing else may look for updates. */
  'updates:block': notice('main'),
  'updates:unblock': notice('main'),
}

export const pageRequests = {
  /** Once in each run; null when no update was to be installed. */
  'updates:get-last-outcome': request<LastInstallOutcome | null>('main'),
  'updates:get-requirement': request<UpdateRequirement | null>('main'),
  'updates:get-install-permission': request<InstallPermission | null>('main'),

  'channels:get-current': request<string>('any'),
  'channels:get-build-env': request<string>('any'),
  'channels:get-available': request<ReleaseChannel[]>('any'),
  /** Only remembers the channel: its release comes after a restart. */
  'channels:switch': request<ChannelSwitchResult, [channel: string]>('main', isFilledText),
  /** Ends in a restart with the release of that channel, so most often nobody hears the answer. */
  'channels:switch-with-update': request<ChannelSwitchResult, [channel: string]>('main', isFilledText),
  'channels:restart-app': request<void>('main'),
  'channels:get-updater-status': request<UpdaterStatus>('any'),
  'channels:validate': request<ChannelValidation, [channel: string]>('any', isFilledText),
  'channels:get-version': request<string | null, [channel: string]>('any', isFilledText),
  'channels:get-debug-info': request<ChannelDebugInfo>('any'),

  /** What each release has brought, and what this one has; null when that cannot be had. */
  'changelog:fetch-history': request<ChangelogHistory | null>('any'),
  'changelog:fetch-for-viewing': request<ChangelogRelease | null>('any'),
}

const isUpdateInfo = isRecord<UpdateInfo>({ version: isText })
const isFailure = isRecord<UpdateFailure>({ name: isText, message: isText })

/** All of them for the main window. */
export const shellNotices = {
  'update:checking': shellNotice(),
  /** Its download begins by itself. */
  'update:available': shellNotice<[update: UpdateInfo]>(isUpdateInfo),
  'update:download-progress': shellNotice<[progress: UpdateProgress]>(
    isRecord<UpdateProgress>({ percent: isNumber }),
  ),
  'update:downloaded': shellNotice<[update: UpdateInfo]>(isUpdateInfo),
  'update:not-available': shellNotice(),
  /** The text may be empty. */
  'update:error': shellNotice<[failure: UpdateFailure, text: string]>(isFailure, isText),
  /** Updates fail again and again: the installer can be had by hand from this address. */
  'update:blocked': shellNotice<[failure: UpdateFailure, text: string, downloadUrl: string | null]>(
    isFailure,
    isText,
    isNullOr(isText),
  ),
  'update:requirement': shellNotice<[requirement: UpdateRequirement]>(
    isRecord<UpdateRequirement>({ level: isOneOf('none', 'recommended', 'required'), revision: isNumber }),
  ),
  'update:permission-required': shellNotice<[helpUrl: string]>(isText),
}

function isAlertText(value: unknown): value is string {
  return isText(value) && value.trim() !== '' && value.length <= 300
}
