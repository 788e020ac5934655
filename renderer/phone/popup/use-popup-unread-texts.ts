import { useEffect } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { authDataAtom } from '@/core/session/auth-state'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { QueuedText } from '../../../bridge/queued-text'

/** Returns the unread texts in the popup, from all senders. They are cleared when the user signs out. */
export function usePopupUnreadTexts(): QueuedText[] {
  const [texts, setTexts] = useSharedVariable('MessageQueue', [])
  const isSignedIn = useAtomSlice(authDataAtom, auth => Boolean(auth.appSessionJwts?.access_token))
  useEffect(() => {
    if (isExampleRequested()) {
      // The examples reappear after one of them is opened or dismissed.
      void import('../popup-examples').then(({ POPUP_EXAMPLE_MESSAGES }) => setTexts(POPUP_EXAMPLE_MESSAGES))
    } else if (!isSignedIn && texts.length > 0) setTexts([])
  }, [texts, isSignedIn, setTexts])
  return texts
}

/** Returns whether the address requests example content (`?dev=true`). */
function isExampleRequested(): boolean {
  return new URLSearchParams(location.search).get('dev') === 'true'
}
