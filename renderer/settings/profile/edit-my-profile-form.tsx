/*
 * Renders the dialog in which users edit their first and last name, with the username and email
 * shown read-only. The account comes from `myProfileQuery`, the form state from `useRecordForm`,
 * and saving goes through `useUpdateMyProfile`; a successful save closes the dialog.
 * `validateName` serves both the form and the error shown at each field.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { Id } from '@/core/service/route'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { Field } from '@/ui/fields/field'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import styles from './edit-my-profile-form.module.css'
import { type FullNameFormValues, myProfileQuery, useUpdateMyProfile } from './my-profile'

/**
 * `name` is the key in the form values and in the changes sent to the service, while `label` and
 * `error` are the last parts of translation keys. `as const` keeps the names as literal types, so
 * that they can index `FullNameFormValues`.
 */
const FIELDS = [
  { name: 'first_name', label: 'firstName', error: 'errRequiredFirstName', autoComplete: 'given-name' },
  { name: 'last_name', label: 'lastName', error: 'errRequiredLastName', autoComplete: 'family-name' },
] as const

interface EditMyProfileFormProps {
  userId: Id
  open: boolean
  onClose: () => void
}

export function EditMyProfileForm({ userId, open, onClose }: EditMyProfileFormProps) {
  const { t } = useTranslation()
  const profile = useQuery(myProfileQuery(userId))
  // Until the query has data, all four values are undefined. The form then starts from empty
  // names, and the username and email show a dash.
  const { first_name, last_name, username, email } = profile.data ?? {}
  const save = useUpdateMyProfile(userId)
  // Returns a message for each name that is blank after trimming, and an empty object if both are
  // filled in. A first name of two spaces with the last name 'Bell' gives an entry for
  // `first_name` only.
  const validateName = (name: FullNameFormValues) =>
    Object.fromEntries(
      FIELDS.filter(field => !name[field.name].trim()).map(field => [
        field.name,
        t(`profileSettings.editMyProfile.${field.error}`),
      ]),
    )
  const form = useRecordForm<FullNameFormValues>({
    saved: { first_name: first_name ?? '', last_name: last_name ?? '' },
    validate: validateName,
    // Sends only the changes, so that an untouched name does not overwrite what the service holds.
    // `mutateAsync` returns a promise that rejects if saving fails, whereas `mutate` would give
    // the form nothing to wait for.
    save: (_name, changes) => save.mutateAsync(changes),
    onSaved: onClose,
  })
  return (
    <FormDialog
      open={open}
      maxWidth="30rem"
      title={t('profileSettings.editMyProfile.title')}
      form={form}
      queries={[profile]}
      saveLabel={t('profileSettings.editMyProfile.update')}
      cancelLabel={t('profileSettings.editMyProfile.close')}
      onClose={onClose}
    >
      {FIELDS.map(({ name, label, autoComplete }) => (
        <FormField
          key={name}
          label={t(`profileSettings.editMyProfile.${label}`)}
          required
          // The error for an emptied name is shown at once, not only after an attempt to save.
          error={validateName(form.values)[name] ?? form.getError(name)}
        >
          <VantriInput
            autoComplete={autoComplete}
            placeholder={t(`profileSettings.editMyProfile.${label}`)}
            value={form.values[name]}
            onChange={event => form.change({ [name]: event.currentTarget.value })}
          />
        </FormField>
      ))}
      {[
        { label: t('profileSettings.editMyProfile.username'), value: username },
        { label: t('profileSettings.editMyProfile.email'), value: email },
      ].map(({ label, value }) => (
        <Field.Root key={label} readOnly data-wide>
          <Field.Label>{label}</Field.Label>
          <VantriInput className={styles.fixed} value={value?.trim() || '—'} />
        </Field.Root>
      ))}
    </FormDialog>
  )
}
