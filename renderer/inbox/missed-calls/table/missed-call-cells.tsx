import { PhoneMissed } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { MissedCallsAnalyticsEvent } from '@/core/analytics/missed-calls-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { formatPartyNumber } from '@/core/formats/phone-numbers'
import type { CallParty, MissedCallRecord } from '@/core/service/calls'
import { appI18n } from '@/core/texts/app-i18n'
import { ContactCell } from '@/people/contact-cell/contact-cell'
import { OpenVoicemailOfCallButton } from '@/people/voicemails/open-voicemail-of-call-button'
import { Tooltip } from '@/ui/button/tooltip'
import { DateTimeCell } from '@/ui/list/date-time-cell'
import { useMissedCallFollowUp } from '../follow-up'
import { AssigneeSelect } from './assignee-select'
import { FollowUpActions } from './follow-up-actions'
import { FollowUpStatusSelect } from './follow-up-status-select'
import styles from './missed-call-cells.module.css'

interface MissedCallCellsProps {
  pbxId: number
  call: MissedCallRecord
  assignees: ComponentProps<typeof AssigneeSelect>['assignees']
  statuses: ComponentProps<typeof FollowUpStatusSelect>['statuses']
  actionTexts: ComponentProps<typeof FollowUpActions>['texts']
  canText: boolean
  /** The ids of the column headers begin with this. */
  headersId: string
}

export function MissedCallCells({
  pbxId,
  call,
  assignees,
  statuses,
  actionTexts,
  canText,
  headersId,
}: MissedCallCellsProps) {
  const { followUp, change } = useMissedCallFollowUp(pbxId, call)
  const { status, userId, changedAt } = followUp
  const isAssigned = userId !== null
  const callerNumber = formatPartyNumber(call.from)
  const callerCellId = `${headersId}-${call.id}`
  const getLabelProps = (column: string) => ({ 'aria-labelledby': `${headersId}-${column} ${callerCellId}` })
  return (
    <>
      <td>
        <DateTimeCell moment={call.started_at || call.created_at} />
      </td>
      <td id={callerCellId}>
        <PartyCell party={call.from} name={call.from.caller_id} />
      </td>
      <td>
        <PartyCell party={call.to} name={call.to.phone_number?.name} />
      </td>
      <td>
        {/* Calls in this list may not contain their PBX. */}
        <TypeIcon call={{ ...call, pbx: { id: pbxId } }} />
      </td>
      <td>{changedAt ? <DateTimeCell moment={changedAt} /> : '--:--'}</td>
      <td>
        {isAssigned ? (
          <FollowUpStatusSelect
            {...getLabelProps('followUpStatus')}
            status={status}
            statuses={statuses}
            onChange={next => change({ status: next })}
          />
        ) : (
          '-'
        )}
      </td>
      <td>
        <AssigneeSelect
          {...getLabelProps('assignedTo')}
          assignees={assignees}
          userId={userId}
          onChange={next => {
            telemetry.track(AnalyticsNamespace.MISSED_CALLS, MissedCallsAnalyticsEvent.AssigneeChanged, {
              id: call.id,
              assigned: next !== null,
            })
            change({ userId: next })
          }}
        />
      </td>
      <td data-column="actions">
        {callerNumber && (
          <FollowUpActions
            texts={actionTexts}
            number={callerNumber}
            callerName={call.from.caller_id || callerNumber}
            canText={canText}
            isAssigned={isAssigned}
            onFollowUp={next => change({ status: next })}
          />
        )}
      </td>
    </>
  )
}

function PartyCell({ party, name }: { party: CallParty; name: string | null | undefined }) {
  const number = formatPartyNumber(party)
  const title = name || party.cnam_location
  return (
    <ContactCell
      title={title || number || appI18n.t('calls.detail.unknownNumber')}
      subtitle={title ? number : undefined}
      number={number}
    />
  )
}

function TypeIcon({ call }: { call: MissedCallRecord }) {
  if (call.voicemail_id) {
    return (
      <OpenVoicemailOfCallButton
        call={call}
        size="sm"
        tooltipText={appI18n.t('missedCalls.type.voicemailAlt')}
        iconProps={{ className: styles.voicemail }}
      />
    )
  }
  return (
    <Tooltip isDescription={false} content={<AbandonedTooltip />}>
      <span className={styles.abandoned}>
        <PhoneMissed size={16} aria-hidden />
        <span className="visually-hidden">{appI18n.t('missedCalls.type.abandonedAlt')}</span>
      </span>
    </Tooltip>
  )
}

function AbandonedTooltip() {
  const { t } = useTranslation()
  return (
    <>
      <strong>{t('missedCalls.type.abandonedTitle')}</strong>
      <div>{t('missedCalls.type.abandonedDescription')}</div>
    </>
  )
}
