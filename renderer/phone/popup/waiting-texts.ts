import { useEffect } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { authDataAtom } from '@/core/session/auth-state'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { QueuedText } from '../../../bridge/queued-text'

/** The texts that wait in the popup: nobody reads those of somebody who has signed out. */
export function useWaitingTexts(): QueuedText[] {
  const [texts, setTexts] = useSharedVariable('MessageQueue', [])
  const isSignedIn = useAtomSlice(authDataAtom, auth => Boolean(auth.appSessionJwts?.access_token))
  useEffect(() => {
    if (isExampleWanted()) {
      // They come back when one of them is opened or dismissed.
      void import('../popup-examples').then(({ POPUP_EXAMPLE_MESSAGES }) => setTexts(POPUP_EXAMPLE_MESSAGES))
    } else if (!isSignedIn && texts.length > 0) setTexts([])
  }, [texts, isSignedIn, setTexts])
  return texts
}

/** The address asks for the popup as it looks with something in it. */
function isExampleWanted(): boolean {
  return new URLSearchParams(location.search).get('dev') === 'true'
}
