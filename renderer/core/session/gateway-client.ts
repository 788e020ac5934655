import { createHttpTransport } from '@/core/http/create-transport'
import type { ApiTransport } from '@/core/http/transport'
import { BaseUrl } from '@/core/platform/base-url'
import { getLegacyApiClient } from './legacy-client'
import { isSessionExpired } from './session-expiry'

const TIMEOUT_MS = 10_000

let transport: ApiTransport | undefined

/** The page's way to the gateway of the call center; it carries the same tokens as every other request. */
export function getGatewayTransport(): ApiTransport {
  transport ??= createHttpTransport({
    baseURL: BaseUrl.GATEWAY,
    timeout: TIMEOUT_MS,
    auth: getLegacyApiClient().auth,
    isSessionExpired,
  })
  return transport
}
