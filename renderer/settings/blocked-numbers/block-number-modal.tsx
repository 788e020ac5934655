import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  formatPhoneNumberInput,
  hasSeveralPhoneNumbers,
  toDialableNumber,
  toE164PhoneNumber,
} from '@/core/formats/phone-numbers'
import { isBlockableNumber } from '@/people/blocked-numbers/blocked-number'
import { blockNumber, useIsAnyNumberBeingBlocked } from '@/people/blocked-numbers/blocked-numbers'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { Field } from '@/ui/fields/field'
import { restoreCaretAfterFormatting } from '@/ui/fields/restore-caret'
import { VantriInput } from '@/ui/fields/vantri-input'

const FORM_ID = 'block-number-form'

interface BlockNumberModalProps {
  open: boolean
  onClose: () => void
}

export function BlockNumberModal({ open, onClose }: BlockNumberModalProps) {
  const { t } = useTranslation()
  const [number, setNumber] = useState('')
  const field = useRef<HTMLInputElement>(null)
  const isBlocking = useIsAnyNumberBeingBlocked()
  const close = () => {
    setNumber('')
    onClose()
  }
  return (
    <ModalDialog
      open={open}
      onClose={close}
      title={t('blockedNumberModal.header')}
      description={t('blockedNumberModal.description')}
      footer={
        <>
          <VantriButton
            variant={ButtonVariant.Default_100}
            onClick={() => {
              setNumber('')
              field.current?.focus()
            }}
          >
            {t('blockedNumberModal.clearButton')}
          </VantriButton>
          <VantriButton
            type="submit"
            form={FORM_ID}
            variant={ButtonVariant.Destructive_300}
            disabled={!isBlockableNumber(number) || lacksAreaCode(number) || hasSeveralPhoneNumbers(number)}
            isLoading={isBlocking}
          >
            {t('blockedNumberModal.blockButton')}
          </VantriButton>
        </>
      }
    >
      <form
        id={FORM_ID}
        onSubmit={event => {
          event.preventDefault()
          blockNumber(number)
          close()
        }}
      >
        <Field.Root>
          <Field.HelperText>{t('blockedNumberModal.internationalHint')}</Field.HelperText>
          <VantriInput
            ref={field}
            type="tel"
            aria-label={t('blockedNumberModal.inputLabel')}
            placeholder={t('blockedNumberModal.inputPlaceholder')}
            value={number}
            onChange={({ currentTarget }) => {
              const { value } = currentTarget
              const isDeleting = value.length < number.length
              const formatted = isDeleting ? value : formatPhoneNumberInput(value)
              restoreCaretAfterFormatting(currentTarget, formatted)
              setNumber(formatted)
            }}
            onPaste={event => {
              event.preventDefault()
              setNumber(formatPhoneNumberInput(event.clipboardData.getData('text/plain')))
            }}
          />
        </Field.Root>
      </form>
    </ModalDialog>
  )
}

/** Callers have complete numbers, so blocking a local number would have no effect. */
function lacksAreaCode(number: string): boolean {
  return /^\d{7,10}$/.test(toDialableNumber(number)) && toE164PhoneNumber(number) === null
}
