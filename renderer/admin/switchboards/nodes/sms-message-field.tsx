import { Field as ArkField } from '@ark-ui/react/field'
import { useTranslation } from 'react-i18next'
import { Field } from '@/ui/fields/field'
import { MAX_SMS_NODE_MESSAGE_LENGTH } from '../flow/invalid-settings'
import styles from './nodes.module.css'
import { useUncommittedText } from './typed-fields'

interface SmsNodeMessageFieldProps {
  value: string
  placeholder: string
  error: string | undefined
  onType: () => void
  onCommit: (text: string) => void
}

export function SmsNodeMessageField({
  value,
  placeholder,
  error,
  onType,
  onCommit,
}: SmsNodeMessageFieldProps) {
  const { t } = useTranslation()
  const { typed, type, commit } = useUncommittedText(newText => onCommit(newText.trim()))
  const text = typed ?? value
  const lengthError =
    value.length > MAX_SMS_NODE_MESSAGE_LENGTH
      ? t('switchboard.nodes.smsNotification.messageLength')
      : undefined
  return (
    <Field.Root required invalid={Boolean(error ?? lengthError)}>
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
        {text.length}/{MAX_SMS_NODE_MESSAGE_LENGTH}
      </Field.HelperText>
      <Field.ErrorText>{error ?? lengthError}</Field.ErrorText>
    </Field.Root>
  )
}
