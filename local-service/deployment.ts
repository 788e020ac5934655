import type { Deployment } from '@/core/platform/deployment'
import { SUPPORT_CHAT_PATH } from './support-chat/support-chat'

export const ANALYTICS_PATH = '/analytics'

/** What surrounds the app of a real deployment: here telemetry is there and the chat is not, unless told otherwise. */
export interface Companions {
  /** The keys with which pages tell what people do and what fails. */
  hasTelemetry?: boolean
  hasSupportChat?: boolean
}

/** The settings of a deployment for a run on this machine: every host is the local service. */
export function pointAtLocalService(
  settings: Deployment,
  apiUrl: string,
  webUrl: string,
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
  return {
    ...settings,
    defaultEnvironment: 'local',
    hosts: { local: hosts, staging: hosts, production: hosts, production_uk: hosts },
    analytics: {
      us: project,
      uk: project,
      flagHosts: { staging: analytics, production: analytics, production_uk: analytics },
    },
    supportChat: {
      ...settings.supportChat,
      bootstrapScript: hasSupportChat ? apiUrl + SUPPORT_CHAT_PATH : '',
    },
  }
}
