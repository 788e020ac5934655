/*
 * Asks for a name and a primary number and creates a message group from them. The form state
 * starts empty and is checked by `validate`; `save` then sends the request and reports the result
 * in a toast. After a successful save the form calls `onClose`, while a failure is thrown on to
 * the form.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { TextField } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { Text, TextVariant } from '@/ui/text/text'
import { textingNumbersWithoutGroupQuery } from '../group-numbers'
import { createMessageGroupOnce } from '../group-queries'

/**
 * `numberId` is null until a number has been chosen.
 */
interface NewGroup {
  name: string
  numberId: number | null
}

interface NewGroupDialogProps {
  pbxId: number
  open: boolean
  onClose: () => void
}

export function NewMessageGroupDialog({ pbxId, open, onClose }: NewGroupDialogProps) {
  const { t } = useTranslation()
  // The numbers are requested only while the dialog is open, so the list page doesn't load them in
  // advance.
  const availableNumbers = useQuery({ ...textingNumbersWithoutGroupQuery(pbxId), enabled: open })
  const form = useRecordForm<NewGroup>({
    saved: EMPTY_VALUES,
    // An undefined entry means that the field is valid. A name of spaces only counts as missing.
    validate: ({ name, numberId }) => ({
      name: name.trim() ? undefined : t('messaging.createModal.validationErrorDescription'),
      numberId: numberId === null ? t('messaging.createModal.primarySmsRequired') : undefined,
    }),
    save,
    onSaved: onClose,
  })

  async function save({ name: enteredName, numberId }: NewGroup): Promise<void> {
    // Validation already rejects null; this check also narrows the type for the call below.
    if (numberId === null) return
    // The trimmed name, such as "Sales" for " Sales ", is also what `createMessageGroupOnce`
    // compares with existing groups, so it must be the one that is sent.
    const name = enteredName.trim()
    try {
      await createMessageGroupOnce(pbxId, name, numberId)
      showSuccessToast({
        message: t('messaging.list.toast.createdTitle'),
        description: t('messaging.list.toast.createdDescription', { name }),
      })
    } catch (failure) {
      showApiErrorToast(failure, {
        title: t('messaging.list.toast.createFailedTitle'),
        defaultDescription: t('messaging.list.toast.createFailedDescription'),
      })
      // Without this, the promise would resolve after the error toast as if the group had been
      // saved.
      throw failure
    }
  }

  return (
    <FormDialog
      open={open}
      maxWidth="30rem"
      title={t('messaging.createModal.title')}
      form={form}
      saveLabel={t(`messaging.createModal.${form.isSaving ? 'creating' : 'createButton'}`)}
      cancelLabel={t('messaging.createModal.cancel')}
      onClose={onClose}
    >
      <TextField
        form={form}
        name="name"
        label={t('messaging.createModal.nameLabel')}
        placeholder={t('messaging.createModal.namePlaceholder')}
        required
      />
      <RecordSelectField
        form={form}
        name="numberId"
        label={t('messaging.createModal.primarySmsLabel')}
        placeholder={t('messaging.createModal.primarySmsPlaceholder')}
        options={{
          ...availableNumbers,
          data: availableNumbers.data?.map(({ id, name, text }) => ({
            id,
            label: name ? `${name} - ${text}` : text,
          })),
        }}
        isListPartial
        required
      />
      <Text fontStyle={TextVariant.Small}>
        {t('statusPanel.labelPbxId')}: {pbxId}
      </Text>
    </FormDialog>
  )
}

/**
 * A constant outside the component, so the form gets the same object on each render.
 */
const EMPTY_VALUES: NewGroup = { name: '', numberId: null }
