// Loads the script of the support chat, which is an external service, once per page load. If that fails, the app works
// without the chat.
import { Logger } from '@/core/logging/logger'
import { deployment } from '@/core/platform/deployment'

/** The global object that the script creates. */
interface ChatService {
  settings: { language?: string }
  init: (orgId: string, deployment: string, siteUrl: string, options: { scrt2URL: string }) => void
  prechatAPI?: { setHiddenPrechatFields?: (fields: Record<string, string>) => void }
}

declare global {
  interface Window {
    embeddedservice_bootstrap?: ChatService
  }
}

const SUPPORT_CHAT_CONFIG = deployment.supportChat
const SCRIPT_ID = 'vantri-salesforce-chat-bootstrap'
const READY_EVENT = 'onEmbeddedMessagingReady'

const logger = new Logger('SupportChatWidget')
let startPromise: Promise<ChatService | undefined> | undefined

/** Loads the chat if needed. Resolves once it accepts details about the user, or to undefined if there is no chat. */
export function loadSupportChat(): Promise<ChatService | undefined> {
  startPromise ??= SUPPORT_CHAT_CONFIG.bootstrapScript ? start() : Promise.resolve(undefined)
  return startPromise
}

async function start(): Promise<ChatService | undefined> {
  if (!(await loadScript())) {
    logger.warn('Failed to load Salesforce Embedded Messaging script')
    return undefined
  }
  const service = window.embeddedservice_bootstrap
  if (!service) {
    logger.warn('embeddedservice_bootstrap not available after script load')
    return undefined
  }
  const { orgId, deploymentDeveloperName, siteUrl, scrt2Url, language } = SUPPORT_CHAT_CONFIG
  const isReady = new Promise(resolve => window.addEventListener(READY_EVENT, resolve, { once: true }))
  try {
    service.settings.language = language
    service.init(orgId, deploymentDeveloperName, siteUrl, { scrt2URL: scrt2Url })
  } catch (error) {
    logger.error('Error initializing Salesforce Embedded Messaging', error)
  }
  await isReady
  return service
}

function loadScript(): Promise<boolean> {
  const script = document.createElement('script')
  script.id = SCRIPT_ID
  script.async = true
  script.src = SUPPORT_CHAT_CONFIG.bootstrapScript
  document.head.append(script)
  return new Promise(resolve => {
    script.addEventListener('load', () => resolve(true))
    script.addEventListener('error', () => resolve(false))
  })
}
