import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { Input } from '@/ui/fields/input'
import styles from './thread-name-form.module.css'

interface ThreadNameFormProps {
  name: string
  onSubmit: (name: string) => void
  onCancel: () => void
}

export function ThreadNameForm({ name, onSubmit, onCancel }: ThreadNameFormProps) {
  const { t } = useTranslation()
  const [typed, setTyped] = useState(name)
  return (
    <form
      className={styles.form}
      onSubmit={event => {
        event.preventDefault()
        onSubmit(typed)
      }}
      onKeyDown={event => {
        if (event.key === 'Escape') onCancel()
      }}
    >
      <Input
        autoFocus
        label={t('messageThreadHeader.threadNameLabel')}
        hideLabel
        value={typed}
        onChange={setTyped}
        // Enter doesn't submit a form whose submit button is disabled, as it is for an unchanged name.
        onEnter={() => onSubmit(typed)}
      />
      <VantriButton size="sm" type="submit" disabled={!typed || typed === name}>
        {t('messageThreadHeader.rename')}
      </VantriButton>
      <VantriButton size="sm" variant={ButtonVariant.Default_100} onClick={onCancel}>
        {t('messageThreadHeader.cancel')}
      </VantriButton>
    </form>
  )
}
