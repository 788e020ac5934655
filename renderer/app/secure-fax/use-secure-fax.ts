import { useCallback, useEffect, useRef, useState } from 'react'
import { createAuthApi } from '@/core/service/auth'
import { getLegacyApiClient } from '@/core/session/service-client'
import {
  checkSecureFaxLink,
  fetchSecureFaxPreview,
  openSecureFax,
  type SecureFaxDownload,
  type SecureFaxState,
} from './secure-fax'

// Requests use the password of the link, not a session. With a session, a rejected request would be repeated with a
// refreshed token, which would use up another attempt.
const auth = createAuthApi(getLegacyApiClient().getPublicTransport())

export function useSecureFax(token: string | undefined) {
  const [state, setState] = useState<SecureFaxState>({ phase: 'checking_status' })

  /** The request whose result sets the next state. Results of earlier requests are ignored. */
  const latestStep = useRef<Promise<SecureFaxState>>(undefined)
  const follow = useCallback(async (step: Promise<SecureFaxState>) => {
    latestStep.current = step
    const next = await step
    if (latestStep.current === step) setState(next)
  }, [])

  const check = useCallback(() => {
    setState({ phase: 'checking_status' })
    void follow(checkSecureFaxLink(auth, token))
  }, [token, follow])
  useEffect(() => {
    check()
    return () => {
      latestStep.current = undefined
    }
  }, [check])

  return {
    state,
    check,
    submitPassword: (password: string) => {
      setState({ phase: 'submitting_password' })
      void follow(openSecureFax(auth, token ?? '', password))
    },
    retryPreview: (fax: SecureFaxDownload) => void follow(fetchSecureFaxPreview(fax)),
    tryAnotherPassword: () => {
      latestStep.current = undefined
      setState({ phase: 'awaiting_password' })
    },
  }
}
