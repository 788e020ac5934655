import { deployment } from '@/core/platform/deployment'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'

const { links } = deployment

/** Fixed paths of the service, and external URLs that the app links to. */
export const ApiRoutes = {
  LOGIN: '/api/token/',
  REFRESH_TOKEN: '/api/token/refresh/',
  QUEUE_LOG_IN: '/extensions/{extensionId}/call-queues/log-in/',
  QUEUE_LOG_OUT: '/extensions/{extensionId}/call-queues/log-out/',
  SUPPORT: links.support,
  HELP_CENTER: links.helpCenter,
  FEEDBACK: links.feedback,
  DESKTOP_APP_DOWNLOAD: links.desktopAppDownload,
  ADMIN: getApiEnvironment() === ApiEnvironment.PRODUCTION_UK ? links.adminUk : links.admin,
} as const
