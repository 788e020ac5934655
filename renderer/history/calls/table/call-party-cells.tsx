import { Bot, ContactRound } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CallParty, CallRecord } from '@/core/service/calls'
import { VoipProfileType } from '@/core/service/voip-profiles'
import { ContactCell } from '@/people/contact-cell/contact-cell'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { Tooltip } from '@/ui/button/tooltip'
import { formatDateTimeParts } from '@/ui/list/date-time-cell'
import { getCallPartyCard } from '../call-labels'
import styles from './call-cells.module.css'

interface CallPartyCellProps {
  party: CallParty
  startedAt: string
}

/** Shows one party of a call: the caller or the called party. */
export function CallPartyCell({ party, startedAt }: CallPartyCellProps) {
  const { t } = useTranslation()
  const { title, subtitle, number, isExtension, callee } = getCallPartyCard(party)
  const name = title && title !== number ? `${title} ${number}` : number
  return (
    <td>
      <ContactCell
        {...{ title, subtitle, number, isExtension }}
        isKnownContact={callee !== undefined}
        isBotCall={isAssistant(party)}
        actionsLabel={t('contactCell.menu.moreOptionsFor', { name, ...formatDateTimeParts(startedAt) })}
        {...(callee && { callee })}
      />
    </td>
  )
}

/** Shows both parties in one column, for narrow tables. */
export function BothPartiesCell({ call }: { call: CallRecord }) {
  const { t } = useTranslation()
  return (
    <td>
      <PartyLine side={t('contactCombinedCell.fromPrefix')} party={call.from} />
      <PartyLine side={t('contactCombinedCell.toPrefix')} party={call.to} />
    </td>
  )
}

function PartyLine({ side, party }: { side: string; party: CallParty }) {
  const { isUnknown, title, subtitle, number, isExtension, callee } = getCallPartyCard(party)
  const Icon = isAssistant(party) ? Bot : callee && ContactRound
  return (
    <Tooltip
      content={
        <>
          {subtitle}{' '}
          {isExtension && (
            <ExtensionBadge extension={number} size="sm" variant={ExtensionBadgeVariant.White} />
          )}
        </>
      }
    >
      <div className={styles.party}>
        <span className={styles.side}>{side}</span>
        {Icon && <Icon size={14} aria-hidden />}
        <span>{(isUnknown && number) || title}</span>
      </div>
    </Tooltip>
  )
}

function isAssistant(party: CallParty | null): boolean {
  return party?.voip_profile?.subject_type === VoipProfileType.Bot
}
