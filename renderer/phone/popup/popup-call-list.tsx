import { Phone } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import type { PhoneCall } from '../../../bridge/calls'
import styles from './popup-call-list.module.css'
import { PopupCallSummary } from './popup-call-summary'
import { PopupPersonCard } from './popup-person-card'

export function PopupCallList({ calls }: { calls: readonly PhoneCall[] }) {
  const { t } = useTranslation()
  if (calls.length > 0) return <CallRows calls={calls} />
  return (
    <EmptyState
      icon={<Phone aria-hidden />}
      title={t('popup.emptyStates.noCalls.title')}
      description={t('popup.emptyStates.noCalls.description')}
    />
  )
}

/** Shows the calls, of which at most one is expanded: initially the first one. A single call is always expanded. */
function CallRows({ calls }: { calls: readonly PhoneCall[] }) {
  const [openUuid, setOpenUuid] = useState(calls[0]?.callUuid)
  const single = calls.length === 1 ? calls[0]?.callUuid : undefined
  if (single && single !== openUuid) setOpenUuid(single)
  const shownCallUuids = calls.map(call => call.callUuid).join(' ')
  return (
    <ul className={styles.list}>
      {calls.map(call => (
        <li key={call.callUuid}>
          {call.callUuid === openUuid ? (
            <PopupPersonCard
              {...{ call, shownCallUuids }}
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
