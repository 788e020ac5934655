import { useCallback, useEffect, useRef, useState } from 'react'
import { createPasswordAndSecureFaxApi } from '@/core/service/auth'
import { getLegacyApiClient } from '@/core/session/service-client'
import {
  downloadSecureFaxPreview,
  fetchInitialSecureFaxState,
  type SecureFaxState,
  submitSecureFaxPassword,
  type UnlockedSecureFax,
} from './secure-fax'

// Requests use the password of the link, not a session. With a session, a rejected request would be repeated with a
// refreshed token, which would use up another attempt.
const auth = createPasswordAndSecureFaxApi(getLegacyApiClient().getPublicTransport())

export function useSecureFax(token: string | undefined) {
  const [state, setState] = useState<SecureFaxState>({ phase: 'checking_status' })

  /** The request whose result sets the next state. Results of earlier requests are ignored. */
  const latestRequest = useRef<Promise<SecureFaxState>>(undefined)
  const applyResult = useCallback(async (request: Promise<SecureFaxState>) => {
    latestRequest.current = request
    const next = await request
    if (latestRequest.current === request) setState(next)
  }, [])

  const check = useCallback(() => {
    setState({ phase: 'checking_status' })
    void applyResult(fetchInitialSecureFaxState(auth, token))
  }, [token, applyResult])
  useEffect(() => {
    check()
    return () => {
      latestRequest.current = undefined
    }
  }, [check])

  return {
    state,
    check,
    submitPassword: (password: string) => {
      setState({ phase: 'submitting_password' })
      void applyResult(submitSecureFaxPassword(auth, token ?? '', password))
    },
    retryPreview: (fax: UnlockedSecureFax) => void applyResult(downloadSecureFaxPreview(fax)),
    tryAnotherPassword: () => {
      latestRequest.current = undefined
      setState({ phase: 'awaiting_password' })
    },
  }
}
