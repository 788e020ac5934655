import { PhoneForwarded } from 'lucide-react'
import type { ChangeEvent, KeyboardEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { mapCaretAfterFormatting } from '@/core/formats/phone-caret'
import { formatPhoneNumberInput, toDialableNumber } from '@/core/formats/phone-numbers'
import { IconButton } from '@/ui/button/icon-button'
import { isEnterPress } from '@/ui/fields/enter-key'
import { VantriInput } from '@/ui/fields/vantri-input'
import styles from './transfer-header.module.css'

const MIN_TRANSFER_INPUT_LENGTH = 3

interface TransferHeaderProps {
  transferTarget: string
  onTransferTargetChange: (text: string) => void
  onTransfer: (target: string) => void
}

export function TransferHeader({ transferTarget, onTransferTargetChange, onTransfer }: TransferHeaderProps) {
  const { t } = useTranslation()
  const target = toDialableNumber(transferTarget)
  const isEnabled = target.length >= MIN_TRANSFER_INPUT_LENGTH
  const handleChange = ({ currentTarget: field }: ChangeEvent<HTMLInputElement>) => {
    const text = field.value
    const formatted = formatPhoneNumberInput(text)
    const caret = mapCaretAfterFormatting(text, field.selectionStart ?? text.length, formatted)
    field.value = formatted
    field.setSelectionRange(caret, caret)
    onTransferTargetChange(formatted)
  }
  const handleKeyDown = (event: KeyboardEvent) => {
    if (!isEnterPress(event) && event.key !== '#') return
    event.preventDefault()
    if (isEnabled) onTransfer(target)
  }
  return (
    <div className={styles.header}>
      <VantriInput
        className={styles.input}
        inputMode="tel"
        autoComplete="off"
        placeholder={t('transferHeader.placeholder')}
        aria-label={t('transferHeader.inputLabel')}
        value={transferTarget}
        onChange={handleChange}
        onKeyDown={handleKeyDown}
      />
      {isEnabled && (
        <IconButton
          className={styles.transfer}
          size="sm"
          actionIcon={PhoneForwarded}
          ariaLabel={t('transferHeader.ariaLabel')}
          onClick={() => onTransfer(target)}
        />
      )}
    </div>
  )
}
