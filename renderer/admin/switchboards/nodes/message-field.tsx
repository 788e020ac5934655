import { Field as ArkField } from '@ark-ui/react/field'
import { useTranslation } from 'react-i18next'
import { Field } from '@/ui/fields/field'
import { LONGEST_MESSAGE } from '../flow/missing-settings'
import styles from './nodes.module.css'
import { useTypedText } from './typed-fields'

interface MessageFieldProps {
  value: string
  placeholder: string
  error: string | undefined
  onType: () => void
  onCommit: (text: string) => void
}

export function MessageField({ value, placeholder, error, onType, onCommit }: MessageFieldProps) {
  const { t } = useTranslation()
  const { typed, type, commit } = useTypedText(words => onCommit(words.trim()))
  const text = typed ?? value
  const excess =
    value.length > LONGEST_MESSAGE ? t('switchboard.nodes.smsNotification.messageLength') : undefined
  return (
    <Field.Root required invalid={Boolean(error ?? excess)}>
      <Field.Label>{t('switchboard.nodes.smsNotification.message')}</Field.Label>
      <ArkField.Textarea
        rows={3}
        className={styles.message}
        placeholder={placeholder}
        value={text}
        onChange={event => {
          type(event.currentTarget.value)
          onType()
        }}
        onBlur={commit}
      />
      <Field.HelperText>
        {text.length}/{LONGEST_MESSAGE}
      </Field.HelperText>
      <Field.ErrorText>{error ?? excess}</Field.ErrorText>
    </Field.Root>
  )
}
