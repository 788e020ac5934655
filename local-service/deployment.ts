import type { Deployment } from '@/core/platform/deployment'
import { HELP_PATH } from './outside-pages'
import { SUPPORT_CHAT_PATH } from './support-chat/support-chat'

export const ANALYTICS_PATH = '/analytics'
export const CRASH_REPORTS_PATH = '/crash-reports'
export const CLOUD_LOG_PATH = '/cloud-log'

/** What surrounds the app of a real deployment: here telemetry is there and the chat is not, unless told otherwise. */
export interface Companions {
  /** The keys with which pages tell what people do and what fails. */
  hasTelemetry?: boolean
  hasSupportChat?: boolean
}

export interface Addresses {
  apiUrl: string
  webUrl: string
  /** The storage of the service's files, a host of its own as elsewhere. */
  filesUrl: string
  /** Of the PBX, where there is one: it hands out the files that have to come over HTTPS. */
  pbxUrl: string | undefined
}

/** The settings of a deployment for a run on this machine: every host is the local service. */
export function pointAtLocalService(
  settings: Deployment,
  { apiUrl, webUrl, filesUrl, pbxUrl }: Addresses,
  { hasTelemetry = true, hasSupportChat = false }: Companions = {},
): Deployment {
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
      bootstrapScript: hasSupportChat ? apiUrl + SUPPORT_CHAT_PATH : '',
    },
  }
}
