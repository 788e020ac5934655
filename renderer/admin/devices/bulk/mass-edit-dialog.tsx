import { useMutation } from '@tanstack/react-query'
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { appToaster, showSuccessToast } from '@/core/announcements/toasts'
import type { DeviceMassEditEntry } from '@/core/service/devices'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { UnsavedChangesGuard } from '@/ui/dialog/unsaved-changes-dialog'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'
import { massEditDevices } from '../device-changes'
import { validateDeviceTransport } from '../transport-rule'
import { DEVICE_MASS_EDIT_FIELDS } from './mass-edit'
import styles from './mass-edit-dialog.module.css'

interface MassEditDialogProps {
  pbxId: number
  open: boolean
  ids: number[]
  onClose: () => void
  onDone: () => void
}

export function MassEditDevicesDialog({ pbxId, open, ids, onClose, onDone }: MassEditDialogProps) {
  const { t } = useTranslation()
  const formId = useId()
  const [changes, setChanges] = useState<Omit<DeviceMassEditEntry, 'id'>>({})
  const count = ids.length
  const transportError = validateDeviceTransport(changes.transport ?? '', changes.server_group_host ?? '')
  const hasChanges = Object.keys(changes).length > 0
  const canSave = hasChanges && !transportError

  const edit = useMutation({
    mutationFn: ({ rows, reboots }: { rows: DeviceMassEditEntry[]; reboots: boolean }) =>
      massEditDevices(pbxId, rows, { reboots }),
    onSuccess: (failedCommand, { rows, reboots }) => {
      if (failedCommand) {
        return appToaster.create({
          type: 'warning',
          title: t('devices.toast.massEditedWithWarning'),
          description: t(
            `devices.toast.${failedCommand === 'reboot' ? 'massRebootMissed' : 'massReloadMissed'}`,
          ),
        })
      }
      const textKey = reboots ? 'massEditedRebooting' : 'massEdited'
      showSuccessToast({
        message: t(`devices.toast.${textKey}`),
        description: t(`devices.toast.${textKey}Description`, { count: rows.length }),
      })
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('devices.toast.massEditFailed'),
        defaultDescription: t('devices.toast.massEditFailedDescription'),
      }),
  })
  const save = (reboots: boolean) => {
    if (!canSave || edit.isPending) return
    edit.mutate({ rows: ids.map(id => ({ id, ...changes })), reboots }, { onSuccess: onDone })
  }
  const submit = (event: FormEvent) => {
    event.preventDefault()
    save(false)
  }
  return (
    <ModalDialog
      open={open}
      onClose={onClose}
      onExitComplete={() => setChanges({})}
      closeDisabled={edit.isPending}
      size="side"
      maxWidth="30rem"
      title={t('devices.massEdit.title')}
      description={t('devices.massEdit.description', { count })}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={edit.isPending} onClick={onClose}>
            {t('devices.common.cancel')}
          </VantriButton>
          <VantriButton type="submit" form={formId} disabled={!canSave} isLoading={edit.isPending}>
            {t('devices.massEdit.saveButton', { count })}
          </VantriButton>
          <VantriButton disabled={!canSave} isLoading={edit.isPending} onClick={() => save(true)}>
            {t('devices.common.saveAndReboot')}
          </VantriButton>
        </>
      }
    >
      {open && hasChanges && <UnsavedChangesGuard />}
      <form id={formId} className={styles.fields} noValidate onSubmit={submit}>
        {DEVICE_MASS_EDIT_FIELDS.map(({ name, label, options }) => {
          const { [name]: selectedValue, ...others } = changes
          return (
            <FormField
              key={name}
              label={t(label)}
              disabled={edit.isPending}
              // The error is shown at both fields, because one may be scrolled out of view.
              {...((name === 'transport' || name === 'server_group_host') && { error: transportError })}
            >
              <Dropdown
                items={[
                  { value: -1, content: 'devices.common.unchanged' },
                  ...options.map(({ content }, index) => ({ value: index, content })),
                ]}
                selectedValue={options.findIndex(({ change }) => change[name] === selectedValue)}
                onSelect={index => setChanges({ ...others, ...options[index]?.change })}
              />
            </FormField>
          )
        })}
      </form>
    </ModalDialog>
  )
}
