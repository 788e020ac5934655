import { useMutation } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import type { PhoneNumberBulkStatusResult, PhoneNumberRecord } from '@/core/service/phone-numbers'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { type RowSelection, useSelectedRows } from '@/ui/list/row-selection'
import { Dropdown } from '@/ui/select/dropdown'
import { type PhoneNumberFormOption, updatePhoneNumberStatuses } from '../number-queries'
import { PhoneNumberBulkResultDialog } from './bulk-status-outcome'
import styles from './numbers-list.module.css'

const MOST_AT_ONCE = 25

interface BulkStatusProps {
  selection: RowSelection<PhoneNumberRecord>
  statuses: readonly PhoneNumberFormOption[]
}

/** Changes the status of the selected numbers. */
export function PhoneNumberBulkStatusControls({ selection, statuses }: BulkStatusProps) {
  const { t } = useTranslation()
  const ticked = useSelectedRows(selection)
  const [isChoosing, setIsChoosing] = useState(false)
  const [statusId, setStatusId] = useState<number | null>(null)
  const [outcome, setOutcome] = useState<PhoneNumberBulkStatusResult>()
  const change = useMutation({
    mutationFn: (status: number) =>
      updatePhoneNumberStatuses(
        ticked.map(({ id }) => id),
        status,
      ),
    onSuccess: result => {
      setIsChoosing(false)
      setOutcome(result)
    },
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.bulk.toast.failed') }),
  })
  const hasTooMany = ticked.length > MOST_AT_ONCE
  // The buttons disappear when nothing is selected, so the first checkbox of the list gets the focus.
  const list = useRef<HTMLElement>(null)
  const findPageTick = () => list.current?.querySelector<HTMLElement>('input[type="checkbox"]') ?? null
  return (
    <>
      {ticked.length > 0 && (
        <div
          className={styles.bulk}
          ref={bar => {
            if (bar) list.current = bar.closest('section')
          }}
        >
          <span role="status">{t('phoneNumbers.bulk.selected', { count: ticked.length })}</span>
          <VantriButton
            size="sm"
            disabled={hasTooMany}
            onClick={() => {
              setStatusId(null)
              setIsChoosing(true)
            }}
          >
            {t('phoneNumbers.bulk.updateStatus')}
          </VantriButton>
          <VantriButton
            size="sm"
            variant={ButtonVariant.Default_100}
            onClick={() => {
              findPageTick()?.focus()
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
        open={isChoosing}
        title={t('phoneNumbers.bulk.title')}
        message={t('phoneNumbers.bulk.description')}
        confirmLabel={t('phoneNumbers.bulk.apply')}
        confirmDisabled={statusId === null}
        cancelLabel={t('phoneNumbers.edit.cancel')}
        isLoading={change.isPending}
        onConfirm={() => statusId !== null && change.mutate(statusId)}
        onClose={() => setIsChoosing(false)}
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
        finalFocusEl={findPageTick}
        onClose={() => {
          setOutcome(undefined)
          selection.replace([])
        }}
      />
    </>
  )
}
