import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'

interface FirmwareDialogProps {
  open: boolean
  count: number
  isSending: boolean
  onSet: (version: string) => void
  onClose: () => void
}

export function DeviceFirmwareDialog({ open, count, isSending, onSet, onClose }: FirmwareDialogProps) {
  const { t } = useTranslation()
  const formId = useId()
  const [text, setText] = useState('')
  const version = text.trim()
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (version && !isSending) onSet(version)
  }
  return (
    <ModalDialog
      open={open}
      onClose={onClose}
      onExitComplete={() => setText('')}
      closeDisabled={isSending}
      appearance="kit"
      size="lg"
      title={t('devices.setFirmware.title')}
      description={t('devices.setFirmware.description', { count })}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={isSending} onClick={onClose}>
            {t('devices.common.cancel')}
          </VantriButton>
          <VantriButton type="submit" form={formId} disabled={!version} isLoading={isSending}>
            {t('devices.setFirmware.confirmButton')}
          </VantriButton>
        </>
      }
    >
      <form id={formId} noValidate onSubmit={submit}>
        <FormField label={t('devices.setFirmware.label')} required disabled={isSending}>
          <VantriInput
            value={text}
            autoComplete="off"
            placeholder={t('devices.setFirmware.placeholder')}
            onChange={event => setText(event.target.value)}
          />
        </FormField>
      </form>
    </ModalDialog>
  )
}
