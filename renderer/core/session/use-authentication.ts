import { useAtomValue } from 'jotai'
import { authDataAtom, clearAllAuthenticationData } from './auth-state'
import { logout } from './logout'

export function useAuthentication() {
  const authenticationState = useAtomValue(authDataAtom)
  const { appSessionJwts, validationToken, session } = authenticationState
  return {
    authenticationState,
    jwtData: appSessionJwts,
    validationTokenData: validationToken,
    sessionData: session,
    isUserLoggedIn: Boolean(appSessionJwts?.access_token),
    clearAllAuthenticationData,
    logout,
  }
}
