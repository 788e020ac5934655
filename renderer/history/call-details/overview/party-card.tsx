import { ContactRound } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CallParty } from '@/core/service/calls'
import { useBlockNumberToggle } from '@/people/blocked-numbers/blocked-numbers'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { DetailSection } from '@/ui/card/detail-section'
import type { CallTarget } from '@/ui/dialog/call-target'
import { setModalState } from '@/ui/dialog/modal-state'
import { getCallPartyCard } from '../../calls/call-labels'
import styles from './overview.module.css'

/** Shows one party of a call, with actions for the number. */
export function CallPartySection({ side, party }: { side: 'from' | 'to'; party: CallParty }) {
  const { t } = useTranslation()
  const { title, subtitle, number, isExtension, location, callee } = getCallPartyCard(party)
  return (
    <DetailSection
      title={t(`contactInfoCard.callTarget.${side}`)}
      actions={number && <PartyActions {...{ number, isExtension, title }} callee={callee ?? number} />}
    >
      <div className={styles.party}>
        <p className={styles.line}>
          {callee && <ContactRound size={16} aria-hidden />}
          <strong>{title}</strong>
        </p>
        <p className={styles.line}>
          {isExtension && (
            <ExtensionBadge extension={number} size="sm" variant={ExtensionBadgeVariant.LightGray} />
          )}
          <span>{subtitle}</span>
        </p>
        {location && <p className={styles.muted}>{location}</p>}
      </div>
    </DetailSection>
  )
}

const BUTTON_PROPS = { size: 'sm', variant: IconButtonVariant.Default_100 } as const

interface PartyActionsProps {
  number: string
  title: string
  isExtension: boolean
  callee: CallTarget
}

function PartyActions({ number, title, isExtension, callee }: PartyActionsProps) {
  const { t } = useTranslation()
  const hasTexting = useShowTexting()
  const block = useBlockNumberToggle(isExtension ? undefined : number)
  const buttonProps = { ...BUTTON_PROPS, recordName: title }
  return (
    <>
      <QuickActionButton
        {...buttonProps}
        action="newCall"
        tooltipText={t('contactInfoCard.tooltip.call')}
        onClick={() => setModalState('callModal', { open: true, callee })}
      />
      {hasTexting && (
        <QuickActionButton
          {...buttonProps}
          action="newText"
          tooltipText={t('contactInfoCard.tooltip.message')}
          onClick={() => setModalState('messagingModal', { open: true, number })}
        />
      )}
      <QuickActionButton
        {...buttonProps}
        action="newFax"
        tooltipText={t('contactInfoCard.tooltip.sendFax')}
        onClick={() => setModalState('faxModal', { open: true, number })}
      />
      {block.isNumberBlocked ? (
        <QuickActionButton
          {...buttonProps}
          variant={IconButtonVariant.Destructive_100}
          action="unblockNumber"
          tooltipText={t('contactInfoCard.tooltip.unblockNumber')}
          disabled={block.isUnblocking}
          onClick={block.unblockNumber}
        />
      ) : (
        block.canBlockNumber && (
          <QuickActionButton
            {...buttonProps}
            action="blockNumber"
            tooltipText={t('contactInfoCard.tooltip.blockNumber')}
            disabled={block.isBlocking}
            onClick={block.blockNumberWithConfirmation}
          />
        )
      )}
    </>
  )
}
