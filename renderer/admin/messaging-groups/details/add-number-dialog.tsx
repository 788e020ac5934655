import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import type { RecordOptionsQueryResult } from '@/ui/fields/deleted-option'
import { RecordSelectField } from '@/ui/fields/record-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { formatTextingNumber, type TextingNumber } from '../group-numbers'

interface AddNumberDialogProps {
  open: boolean
  numbers: RecordOptionsQueryResult<TextingNumber>
  /** The ids of the numbers that the group already has. */
  usedIds: readonly number[]
  onAdd: (id: number) => void
  onClose: () => void
}

/** Adds a number to the group's form. It is stored when the form is saved. */
export function AddMessageGroupNumberDialog({
  open,
  numbers,
  usedIds,
  onAdd,
  onClose,
}: AddNumberDialogProps) {
  const { t } = useTranslation()
  const form = useRecordForm<{ numberId: number | null }>({
    saved: EMPTY_VALUES,
    validate: ({ numberId }) => ({
      numberId: numberId === null ? t('messaging.smsModal.validationErrorDescription') : undefined,
    }),
    save: async ({ numberId }) => {
      if (numberId !== null) onAdd(numberId)
    },
    onSaved: onClose,
  })
  // Searches all numbers, because the selected one already belongs to the group during the closing animation.
  const selectedNumber = numbers.data?.find(({ id }) => id === form.values.numberId)
  return (
    <ModalDialog
      appearance="kit"
      maxWidth="30rem"
      open={open}
      title={t('messaging.smsModal.title')}
      onClose={onClose}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} onClick={onClose}>
            {t('messaging.smsModal.close')}
          </VantriButton>
          <VantriButton
            type="submit"
            form={form.id}
            aria-disabled={form.values.numberId === null || undefined}
          >
            {t('messaging.smsModal.submit')}
          </VantriButton>
        </>
      }
    >
      <form id={form.id} noValidate onSubmit={form.submit}>
        <RecordSelectField
          form={form}
          name="numberId"
          label={t('messaging.smsModal.label')}
          placeholder={t('messaging.smsModal.selectPlaceholder')}
          options={{
            ...numbers,
            data: numbers.data
              ?.filter(({ id }) => !usedIds.includes(id))
              .map(number => ({ id: number.id, label: formatTextingNumber(number) })),
          }}
          selectedLabel={selectedNumber && formatTextingNumber(selectedNumber)}
          isListPartial
        />
      </form>
    </ModalDialog>
  )
}

const EMPTY_VALUES = { numberId: null }
