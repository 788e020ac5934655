// The form for a playlist's name, used to create and to rename a playlist.
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { FormField } from '@/ui/fields/form-field'
import { type RecordFormState, useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'

interface PlaylistNameFormOptions {
  /** The stored name. */
  name: string
  save: (name: string) => Promise<unknown>
  errorToast: Parameters<typeof showApiErrorToast>[1]
  onSaved: () => void
}

export function usePlaylistNameForm({ name, save, errorToast, onSaved }: PlaylistNameFormOptions) {
  const { t } = useTranslation()
  return useRecordForm({
    saved: useMemo(() => ({ name }), [name]),
    validate: values => ({ name: values.name.trim() ? undefined : t('soundClips.create.nameRequired') }),
    save: async values => {
      try {
        await save(values.name.trim())
      } catch (failure) {
        showApiErrorToast(failure, errorToast)
        throw failure
      }
    },
    onSaved,
  })
}

export function PlaylistNameField({ form }: { form: RecordFormState<{ name: string }> }) {
  const { t } = useTranslation()
  return (
    <FormField label={t('musicOnHold.createModal.nameLabel')} error={form.getError('name')} required>
      <VantriInput
        placeholder={t('musicOnHold.createModal.namePlaceholder')}
        value={form.values.name}
        onChange={event => form.change({ name: event.currentTarget.value })}
      />
    </FormField>
  )
}
