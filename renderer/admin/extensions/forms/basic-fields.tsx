import { useTranslation } from 'react-i18next'
import { type FormBinding, SwitchField, TextField } from '@/ui/fields/form-fields'
import type { BasicExtensionFormValues } from './basic-values'
import styles from './extension-forms.module.css'

/** The fields that all extensions have. */
export function BasicExtensionFields({ form }: { form: FormBinding<BasicExtensionFormValues> }) {
  const { t } = useTranslation()
  return (
    <>
      <div className={styles.fields}>
        <TextField form={form} name="name" label={t('extensions.columns.name')} required />
        <TextField
          form={form}
          name="number"
          label={t('extensions.columns.number')}
          placeholder={t('extensions.edit.extensionNumberPlaceholder')}
          inputMode="numeric"
          required
        />
      </div>
      <SwitchField form={form} name="omit_from_directory" label={t('extensions.edit.omitFromDirectory')} />
    </>
  )
}
