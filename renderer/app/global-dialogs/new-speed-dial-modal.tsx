import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumberInput } from '@/core/formats/phone-numbers'
import { useProtectUnsavedWork } from '@/core/session/unsaved-work'
import { updateSpeedDial } from '@/core/settings/speed-dials'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { Field } from '@/ui/fields/field'
import { restoreCaretAfterFormatting } from '@/ui/fields/restore-caret'
import { VantriInput } from '@/ui/fields/vantri-input'
import { AddEntryDialogLayout, AddEntryFormLayout } from './add-entry-dialog-layout'

/** Adds a speed dial, or edits an existing one. */
export function NewSpeedDialModal() {
  const { t } = useTranslation()
  const { open, speedDial } = useModalState('speedDialModal')
  const close = () => setModalState('speedDialModal', { open: false })
  return (
    <AddEntryDialogLayout
      open={open}
      onClose={close}
      title={t(speedDial ? 'newSpeedDialModal.editSpeedDial' : 'newSpeedDialModal.addSpeedDial')}
      cancelLabel={t('newSpeedDialModal.cancelButton')}
      saveLabel={t('newSpeedDialModal.saveButton')}
    >
      {formId => <SpeedDialForm id={formId} onDone={close} />}
    </AddEntryDialogLayout>
  )
}

function SpeedDialForm({ id, onDone }: { id: string; onDone: () => void }) {
  const { t } = useTranslation()
  const { open, speedDial } = useModalState('speedDialModal')
  const [label, setLabel] = useState(speedDial?.label ?? '')
  const [number, setNumber] = useState(speedDial?.number ?? '')
  useProtectUnsavedWork(open && (label !== (speedDial?.label ?? '') || number !== (speedDial?.number ?? '')))
  const labelField = useRef<HTMLInputElement>(null)
  const numberField = useRef<HTMLInputElement>(null)
  const save = () => {
    if (!label) labelField.current?.focus()
    if (!number) numberField.current?.focus()
    if (!label || !number) return
    updateSpeedDial(label, number, speedDial?.id)
    onDone()
  }
  return (
    <AddEntryFormLayout id={id} onSave={save}>
      <Field.Root>
        <Field.Label>{t('newSpeedDialModal.contactName')}</Field.Label>
        <VantriInput
          ref={labelField}
          placeholder={t('newSpeedDialModal.contactName')}
          value={label}
          onChange={event => setLabel(event.currentTarget.value)}
        />
      </Field.Root>
      <Field.Root>
        <Field.Label>{t('newSpeedDialModal.number')}</Field.Label>
        <VantriInput
          ref={numberField}
          inputMode="tel"
          placeholder={t('newSpeedDialModal.number')}
          value={number}
          onChange={({ currentTarget: field }) => {
            const formatted = formatPhoneNumberInput(field.value)
            restoreCaretAfterFormatting(field, formatted)
            setNumber(formatted)
          }}
        />
      </Field.Root>
    </AddEntryFormLayout>
  )
}
