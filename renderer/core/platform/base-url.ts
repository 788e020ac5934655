// The base URLs of all servers, for the environment that was selected when the page loaded.
import { deployment } from './deployment'
import { getApiEnvironment } from './environment'

type HostRole = keyof typeof deployment.hosts.production

const environment = getApiEnvironment()

export function resolveBaseUrl(role: HostRole): string {
  return deployment.hosts[environment]?.[role] ?? deployment.hosts.production[role]
}

export const BaseUrl = {
  get JWT_AUTH() {
    return resolveBaseUrl('JWT_AUTH')
  },
  get VANTRI_API() {
    return resolveBaseUrl('VANTRI_API')
  },
  get CHAT_RTM() {
    return resolveBaseUrl('CHAT_RTM')
  },
  get MUSIC_SERVICE() {
    return resolveBaseUrl('MUSIC_SERVICE')
  },
  get GATEWAY() {
    return resolveBaseUrl('GATEWAY')
  },
  get WEB_APP() {
    return resolveBaseUrl('WEB_APP')
  },
}
