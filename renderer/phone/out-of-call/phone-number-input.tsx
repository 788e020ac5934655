import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { mapCaretAfterFormatting } from '@/core/formats/phone-caret'
import { formatPhoneNumberInput } from '@/core/formats/phone-numbers'
import { isEnterPress } from '@/ui/fields/enter-key'
import { KEYPAD_INPUT_ATTRIBUTE } from '../dialpad/keypad-rules'
import { SoftphoneTextField } from './softphone-text-field'

interface PhoneNumberInputProps {
  phoneNumber?: string
  onPhoneNumberChange?: (text: string) => void
  /** Called when the user presses Enter. */
  onStartCall?: () => void
  inputRef?: RefObject<HTMLInputElement | null>
  disabled?: boolean
}

export function PhoneNumberInput({
  phoneNumber = '',
  onPhoneNumberChange,
  onStartCall,
  inputRef,
  disabled = false,
}: PhoneNumberInputProps) {
  const { t } = useTranslation()
  const handleChange = (input: HTMLInputElement) => {
    const { value, selectionStart } = input
    onPhoneNumberChange?.(value)
    // React moves the caret to the end when it updates the text, so the caret is restored afterwards.
    queueMicrotask(() => {
      if (selectionStart === null || input.value === value) return
      const caret = mapCaretAfterFormatting(value, selectionStart, input.value)
      input.setSelectionRange(caret, caret)
    })
  }
  return (
    <SoftphoneTextField
      label={t('phoneNumberInput.inputLabel')}
      placeholder={t('phoneNumberInput.placeholder')}
      clearLabel={t('phoneNumberInput.clearButton')}
      inputMode="tel"
      value={formatPhoneNumberInput(phoneNumber)}
      onType={handleChange}
      onClear={() => onPhoneNumberChange?.('')}
      onKeyDown={event => {
        if (!isEnterPress(event)) return
        // Otherwise the same press would also confirm a dialog that opens instead of the call.
        event.preventDefault()
        onStartCall?.()
      }}
      {...{ inputRef, disabled, [KEYPAD_INPUT_ATTRIBUTE]: '' }}
    />
  )
}
