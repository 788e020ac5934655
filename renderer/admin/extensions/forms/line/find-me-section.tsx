import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import { type FormBinding, SelectField, TextField } from '@/ui/fields/form-fields'
import styles from '../extension-forms.module.css'
import { FIND_ME_DELAYS, FIND_ME_MODES, type LineFormValues } from './line-values'

/** The settings for another phone that rings together with the line, or after it. */
export function FindMeSection({ form }: { form: FormBinding<LineFormValues> }) {
  const { t } = useTranslation()
  return (
    <DetailSection title={t('extensions.edit.line.findMe.title')}>
      <div className={styles.fields}>
        <SelectField
          form={form}
          name="findme_mode"
          label={t('extensions.edit.line.findMe.mode')}
          items={FIND_ME_MODES.map(value => ({
            value,
            content: t(`extensions.edit.line.findMe.modeOptions.${value}`),
          }))}
        />
        <SelectField
          form={form}
          name="findme_delay"
          label={t('extensions.edit.line.findMe.delay')}
          items={FIND_ME_DELAYS.map(value => ({
            value,
            content: t(`extensions.edit.line.findMe.delayOptions.${value}`),
          }))}
        />
        <TextField
          form={form}
          name="findme_cellphone"
          label={t('extensions.edit.line.findMe.number')}
          inputMode="tel"
          required={form.values.findme_mode === '1'}
        />
      </div>
    </DetailSection>
  )
}
