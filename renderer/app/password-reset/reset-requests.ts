// Sends requests to the two password reset services, which have different links. The requests contain no access token,
// because the user can't sign in.
import type { ApiResponse } from '@/core/http/api-response'
import { createHttpClient } from '@/core/http/http-client'
import { BaseUrl } from '@/core/platform/base-url'
import { getAppKind } from '@/core/platform/platform'
import { createPasswordAndSecureFaxApi } from '@/core/service/auth'
import { createGatewayPasswordResetApi } from '@/core/service/password-resets'
import { getLegacyApiClient } from '@/core/session/service-client'
import {
  classifyCsResetConfirm,
  classifyCsResetRequest,
  classifyLegacyResetConfirm,
  classifyLegacyResetRequest,
  classifyPasswordResetValidation,
  type PasswordResetOutcome,
} from './reset-outcome'

const TIMEOUT_MS = 10_000

const passwordResetClient = createGatewayPasswordResetApi(
  createHttpClient({
    baseURL: BaseUrl.GATEWAY,
    timeout: TIMEOUT_MS,
    headers: { 'x-vantri-app': getAppKind() },
    sendsAppVersion: false,
  }),
)
const legacyClient = createPasswordAndSecureFaxApi(getLegacyApiClient().getPublicTransport())

export function sendPasswordResetRequest(login: string, usesGateway: boolean): Promise<PasswordResetOutcome> {
  return usesGateway
    ? classify(passwordResetClient.request(login), classifyCsResetRequest)
    : classify(legacyClient.requestPasswordReset(login), classifyLegacyResetRequest)
}

/** Checks whether a link of the gateway is still valid. */
export function validateResetToken(token: string): Promise<PasswordResetOutcome> {
  return classify(passwordResetClient.validate(token), classifyPasswordResetValidation)
}

export function submitNewPasswordToGateway(
  token: string,
  newPassword: string,
): Promise<PasswordResetOutcome> {
  return classify(passwordResetClient.confirm(token, newPassword), classifyCsResetConfirm)
}

export function submitNewPasswordToLegacyApi(
  uidb64: string,
  token: string,
  newPassword: string,
): Promise<PasswordResetOutcome> {
  return classify(legacyClient.confirmPasswordReset(uidb64, token, newPassword), classifyLegacyResetConfirm)
}

async function classify(
  response: Promise<ApiResponse<unknown>>,
  classifyResponse: (response: ApiResponse<unknown>) => PasswordResetOutcome,
): Promise<PasswordResetOutcome> {
  try {
    return classifyResponse(await response)
  } catch {
    return { kind: 'failed', reasonCode: 'network' }
  }
}
