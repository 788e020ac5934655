import type { Deployment } from '@/core/platform/deployment'

/** The settings of a deployment for a run on this machine: every host is the local service. */
export function pointAtLocalService(settings: Deployment, apiUrl: string, webUrl: string): Deployment {
  const hosts = {
    JWT_AUTH: apiUrl,
    VANTRI_API: apiUrl,
    CHAT_RTM: `${apiUrl.replace('http:', 'ws:')}/realtime`,
    MUSIC_SERVICE: apiUrl,
    GATEWAY: apiUrl,
    WEB_APP: webUrl,
  }
  return {
    ...settings,
    defaultEnvironment: 'local',
    hosts: { local: hosts, staging: hosts, production: hosts, production_uk: hosts },
  }
}
