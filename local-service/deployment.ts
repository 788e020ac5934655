import type { DeploymentSettings } from '@/core/platform/deployment'
import { HELP_PATH } from './external-pages'
import { SUPPORT_CHAT_SCRIPT_PATH } from './support-chat/support-chat'

export const ANALYTICS_PATH = '/analytics'
export const CRASH_REPORTS_PATH = '/crash-reports'
export const CLOUD_LOG_PATH = '/cloud-log'

/** Which external services the settings turn on. By default, telemetry is on and the support chat is off. */
export interface ExternalServiceOptions {
  /** Whether the settings contain the keys for analytics, crash reports and the cloud log. */
  hasTelemetry?: boolean
  hasSupportChat?: boolean
}

export interface Addresses {
  apiUrl: string
  webUrl: string
  /** The file storage. It has its own origin, as in a real deployment. */
  filesUrl: string
  /** Address of the PBX, if there is one. It also serves the files that need HTTPS. */
  pbxUrl: string | undefined
}

/** Returns the deployment settings with the addresses of the local service. */
export function createLocalDeployment(
  settings: DeploymentSettings,
  { apiUrl, webUrl, filesUrl, pbxUrl }: Addresses,
  { hasTelemetry = true, hasSupportChat = false }: ExternalServiceOptions = {},
): DeploymentSettings {
  const hosts = {
    JWT_AUTH: apiUrl,
    VANTRI_API: apiUrl,
    CHAT_RTM: `${apiUrl.replace('http:', 'ws:')}/realtime`,
    MUSIC_SERVICE: apiUrl,
    GATEWAY: apiUrl,
    WEB_APP: webUrl,
  }
  const analytics = apiUrl + ANALYTICS_PATH
  const project = { projectKey: hasTelemetry ? 'phc_local' : '', ingestHost: analytics }
  const dsn = `${apiUrl.replace('//', `//${'0'.repeat(32)}@`)}${CRASH_REPORTS_PATH}/1`
  const crashReports = hasTelemetry ? { production: dsn, other: dsn } : { production: '', other: '' }
  const log = {
    logGroup: hasTelemetry ? 'pages' : '',
    identityPoolId: 'us-west-2:local',
    logHost: apiUrl + CLOUD_LOG_PATH,
    identityHost: apiUrl + CLOUD_LOG_PATH,
  }
  return {
    ...settings,
    defaultEnvironment: 'local',
    hosts: { local: hosts, staging: hosts, production: hosts, production_uk: hosts },
    fileStorage: [filesUrl],
    exportFileDomains: pbxUrl ? [new URL(pbxUrl).host] : [],
    crashReports: { web: crashReports, desktop: crashReports },
    cloudLog: { local: log, staging: log, production: log, production_uk: log },
    analytics: {
      us: project,
      uk: project,
      flagHosts: { staging: analytics, production: analytics, production_uk: analytics },
    },
    partnerGateways: { us: apiUrl, uk: apiUrl, staging: apiUrl },
    links: { ...settings.links, notificationHelp: `${apiUrl}${HELP_PATH}/notifications` },
    supportChat: {
      ...settings.supportChat,
      bootstrapScript: hasSupportChat ? apiUrl + SUPPORT_CHAT_SCRIPT_PATH : '',
    },
  }
}
