import { Plus, X } from 'lucide-react'
import { memo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import type { BlockedNumberEntry } from '@/people/blocked-numbers/blocked-number'
import { unblockNumber, useBlockedNumbers } from '@/people/blocked-numbers/blocked-numbers'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { BlockNumberModal } from './block-number-modal'
import styles from './blocked-numbers-settings.module.css'

const ADD_BUTTON_ID = 'block-number'

const renderRow = (_index: number, entry: BlockedNumberEntry) => <BlockedNumber {...entry} />

/** Lists the numbers that are blocked on this PBX, and lets the user add and remove them. */
export function BlockedNumbersSettings() {
  const { t } = useTranslation()
  const list = useBlockedNumbers({ forceRefresh: true })
  const [isAdding, setIsAdding] = useState(false)
  return (
    <SettingsPageBody>
      <SettingsPanel isTall>
        <header className={styles.header}>
          <h2>{t('blockedNumbers.header')}</h2>
          <VantriButton
            id={ADD_BUTTON_ID}
            variant={ButtonVariant.Default_200}
            size="sm"
            leftIcon={Plus}
            onClick={() => setIsAdding(true)}
          >
            {t('blockedNumbers.addNumber')}
          </VantriButton>
        </header>
        <p className={styles.explanation}>{t('blockedNumbers.headerSubtext')}</p>
        <QueryContent query={list}>
          {numbers =>
            numbers.length === 0 ? (
              <EmptyState title={t('blockedNumbers.noBlockedNumbers')} />
            ) : (
              <ScrollingList
                className={styles.list}
                itemData={numbers}
                getItemKey={getId}
                onBuildItemContent={renderRow}
                showLoaderFooter={false}
              />
            )
          }
        </QueryContent>
      </SettingsPanel>
      <BlockNumberModal open={isAdding} onClose={() => setIsAdding(false)} />
    </SettingsPageBody>
  )
}

const getId = ({ id }: BlockedNumberEntry) => id

/** Memoized with the id and the number as its props, so that removing another number doesn't render it again. */
const BlockedNumber = memo(function BlockedNumber({ id, phoneNumber }: BlockedNumberEntry) {
  const { t } = useTranslation()
  const number = formatPhoneNumberLocal(phoneNumber)
  return (
    <div className={styles.row}>
      <span className={styles.number}>{number}</span>
      <IconButton
        actionIcon={X}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('blockedNumbers.unblockTooltip')}
        ariaLabel={t('blockedNumbers.unblockNumberLabel', { replace: { formattedPhoneNumber: number } })}
        onClick={event => confirmAndUnblock({ id, phoneNumber }, number, event.currentTarget)}
      />
    </div>
  )
})

function confirmAndUnblock(
  entry: BlockedNumberEntry,
  formattedPhoneNumber: string,
  button: HTMLElement,
): void {
  openConfirmationDialog({
    getTexts: t => ({
      title: t('blockedNumbers.confirmUnblock.title', { replace: { formattedPhoneNumber } }),
      message: t('blockedNumbers.confirmUnblock.message'),
      confirmText: t('blockedNumbers.confirmUnblock.confirmText'),
      cancelText: t('blockedNumbers.confirmUnblock.cancelText'),
    }),
    getFocusTargetAfterConfirm: () =>
      findFocusAfterRowRemoval(button) ?? document.getElementById(ADD_BUTTON_ID),
    onConfirm: () => unblockNumber(entry),
  })
}
