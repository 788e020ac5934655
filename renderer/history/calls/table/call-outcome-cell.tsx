import { useTranslation } from 'react-i18next'
import type { CallRecord } from '@/core/service/calls'
import { OpenVoicemailOfCallButton } from '@/people/voicemails/open-voicemail-of-call-button'
import { Tooltip } from '@/ui/button/tooltip'
import { getCallDirectionText, getCallOutcome } from '../call-labels'
import { getCallDirectionIcon } from '../direction-icons'
import styles from './call-cells.module.css'

interface CallOutcomeCellProps {
  call: CallRecord
  /** Shows only the icon, with the text in a tooltip. */
  isCompact: boolean
}

export function CallOutcomeCell({ call, isCompact }: CallOutcomeCellProps) {
  const { t } = useTranslation()
  const { text, kind } = getCallOutcome(call)
  const direction = getCallDirectionText(call.direction)
  const Icon = getCallDirectionIcon(call.direction)
  return (
    <td className={styles.line}>
      <Tooltip
        disabled={!isCompact}
        isDescription={false}
        content={
          <>
            <div>{direction}</div>
            {text}
          </>
        }
      >
        <span className={styles.outcome} data-kind={kind}>
          <Icon size={16} aria-hidden />
          <span className="visually-hidden">{direction}</span>
          <span className={isCompact ? 'visually-hidden' : undefined}>{text}</span>
        </span>
      </Tooltip>
      <OpenVoicemailOfCallButton call={call} size="xs" tooltipText={t('nav.voicemail')} />
    </td>
  )
}
