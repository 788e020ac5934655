/*
 * Lists the calls of the popup, with one of them expanded as a card and the others as rows that
 * expand on click. When the last call ends, its card stays for a moment without buttons before the
 * empty state replaces it.
 */
import { Phone } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import type { PhoneCall } from '../../../bridge/calls'
import styles from './popup-call-list.module.css'
import { PopupCallSummary } from './popup-call-summary'
import { PopupPersonCard } from './popup-person-card'

/** The popup is hidden half a second after its last call, and shows the card of this call until then. */
const EMPTY_STATE_DELAY_MS = 1_000

export function PopupCallList({ calls }: { calls: readonly PhoneCall[] }) {
  const { t } = useTranslation()
  const [lastCalls, setLastCalls] = useState(calls)
  const haveEnded = calls.length === 0
  // Setting state during rendering makes React render again at once, before the old list is shown.
  // The comparison stops this from repeating. An empty list isn't stored, so the last calls
  // remain.
  if (!haveEnded && calls !== lastCalls) setLastCalls(calls)
  // A new call within the second cancels the timer, so its card isn't cleared.
  useEffect(() => {
    if (!haveEnded) return
    const timer = setTimeout(() => setLastCalls([]), EMPTY_STATE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [haveEnded])
  if (lastCalls.length > 0) return <CallRows calls={lastCalls} haveEnded={haveEnded} />
  return (
    <EmptyState
      icon={<Phone aria-hidden />}
      title={t('popup.emptyStates.noCalls.title')}
      description={t('popup.emptyStates.noCalls.description')}
    />
  )
}

/** Shows the calls, of which at most one is expanded: initially the first one. A single call is always expanded. */
function CallRows({ calls, haveEnded }: { calls: readonly PhoneCall[]; haveEnded: boolean }) {
  const [openUuid, setOpenUuid] = useState(calls[0]?.callUuid)
  const single = calls.length === 1 ? calls[0]?.callUuid : undefined
  // Reopens the remaining call if another one was open or all were collapsed. With calls A, B and
  // C and A open, the end of A leaves B and C collapsed. If B ends too, C opens.
  if (single && single !== openUuid) setOpenUuid(single)
  const shownCallUuids = calls.map(call => call.callUuid).join(' ')
  return (
    <ul className={styles.list}>
      {calls.map(call => (
        <li key={call.callUuid}>
          {call.callUuid === openUuid ? (
            <PopupPersonCard
              {...{ call, shownCallUuids }}
              hasEnded={haveEnded}
              onCollapse={single ? undefined : () => setOpenUuid(undefined)}
            />
          ) : (
            <button type="button" className={styles.row} onClick={() => setOpenUuid(call.callUuid)}>
              <PopupCallSummary call={call} isExpanded={false} />
            </button>
          )}
        </li>
      ))}
    </ul>
  )
}
