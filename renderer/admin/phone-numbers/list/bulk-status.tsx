import { useMutation } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import type { PhoneNumberBulkStatusResult, PhoneNumberRecord } from '@/core/service/phone-numbers'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { type RowSelectionStore, useSelectedRows } from '@/ui/list/row-selection'
import { Dropdown } from '@/ui/select/dropdown'
import { bulkUpdatePhoneNumberStatus, type LabeledOption } from '../number-queries'
import { PhoneNumberBulkResultDialog } from './bulk-status-outcome'
import styles from './numbers-list.module.css'

const MAX_SELECTED_NUMBERS = 25

interface BulkStatusProps {
  selection: RowSelectionStore<PhoneNumberRecord>
  statuses: readonly LabeledOption[]
}

/** Changes the status of the selected numbers. */
export function PhoneNumberBulkStatusControls({ selection, statuses }: BulkStatusProps) {
  const { t } = useTranslation()
  const selectedNumbers = useSelectedRows(selection)
  /** The numbers that were selected when the dialog opened. Empty while it is closed. */
  const [numbersToChange, setNumbersToChange] = useState<readonly PhoneNumberRecord[]>([])
  const [statusId, setStatusId] = useState<number | null>(null)
  const [outcome, setOutcome] = useState<PhoneNumberBulkStatusResult>()
  const change = useMutation({
    mutationFn: (status: number) =>
      bulkUpdatePhoneNumberStatus(
        numbersToChange.map(({ id }) => id),
        status,
      ),
    onSuccess: result => {
      setNumbersToChange([])
      setOutcome(result)
    },
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.bulk.toast.failed') }),
  })
  const hasTooMany = selectedNumbers.length > MAX_SELECTED_NUMBERS
  // The buttons disappear when nothing is selected, so the first checkbox of the list gets the focus.
  const listRef = useRef<HTMLElement>(null)
  const findPageCheckbox = () => listRef.current?.querySelector<HTMLElement>('input[type="checkbox"]') ?? null
  return (
    <>
      {selectedNumbers.length > 0 && (
        <div
          className={styles.bulk}
          ref={bar => {
            if (bar) listRef.current = bar.closest('section')
          }}
        >
          <span role="status">{t('phoneNumbers.bulk.selected', { count: selectedNumbers.length })}</span>
          <VantriButton
            size="sm"
            disabled={hasTooMany}
            onClick={() => {
              setStatusId(null)
              setNumbersToChange(selectedNumbers)
            }}
          >
            {t('phoneNumbers.bulk.updateStatus')}
          </VantriButton>
          <VantriButton
            size="sm"
            variant={ButtonVariant.Default_100}
            onClick={() => {
              findPageCheckbox()?.focus()
              selection.replace([])
            }}
          >
            {t('phoneNumbers.bulk.clearSelection')}
          </VantriButton>
          <span role="status" className={styles.warning}>
            {hasTooMany && t('phoneNumbers.bulk.maxExceeded')}
          </span>
        </div>
      )}
      <ConfirmDialog
        open={numbersToChange.length > 0}
        title={t('phoneNumbers.bulk.title')}
        message={t('phoneNumbers.bulk.description')}
        confirmLabel={t('phoneNumbers.bulk.apply')}
        confirmDisabled={statusId === null}
        cancelLabel={t('phoneNumbers.edit.cancel')}
        isLoading={change.isPending}
        onConfirm={() => statusId !== null && change.mutate(statusId)}
        onClose={() => setNumbersToChange([])}
      >
        <Dropdown<number | null>
          aria-label={t('phoneNumbers.filters.status')}
          items={[
            { value: null, content: t('phoneNumbers.edit.selectStatus') },
            ...statuses.map(({ id, name }) => ({ value: id, content: name })),
          ]}
          selectedValue={statusId}
          onSelect={setStatusId}
        />
      </ConfirmDialog>
      <PhoneNumberBulkResultDialog
        result={outcome}
        finalFocusEl={findPageCheckbox}
        onClose={() => {
          setOutcome(undefined)
          selection.replace([])
        }}
      />
    </>
  )
}
