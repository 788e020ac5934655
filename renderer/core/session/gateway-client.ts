import { createHttpTransport } from '@/core/http/create-transport'
import type { ApiTransport } from '@/core/http/transport'
import { BaseUrl } from '@/core/platform/base-url'
import { getLegacyApiClient } from './service-client'
import { isSessionExpired } from './session-expiry'

const TIMEOUT_MS = 10_000

let transport: ApiTransport | undefined

/** Returns the transport for the gateway, which accepts the tokens of the main service. */
export function getGatewayTransport(): ApiTransport {
  transport ??= createHttpTransport({
    baseURL: BaseUrl.GATEWAY,
    timeout: TIMEOUT_MS,
    auth: getLegacyApiClient().auth,
    isSessionExpired,
  })
  return transport
}
