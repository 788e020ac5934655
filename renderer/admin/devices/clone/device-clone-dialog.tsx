/*
 * Shows the form for copying a phone and leaves its state, requests and checks to
 * `useDeviceCloneForm`. The outer component renders nothing until there is a phone to copy, so the
 * inner one can rely on having it. Fields without side effects change the form directly, while the
 * address and the owner go through handlers of the hook that also reset the address check or the
 * generated name.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { MacAddressInput } from '../model/mac-address-input'
import { ModelSelect } from '../model/model-select'
import type { DeviceCloneSource } from './cloned-device'
import styles from './device-clone-dialog.module.css'
import { useDeviceCloneForm } from './use-clone-form'

interface DeviceCloneDialogProps {
  /**
   * The lists and the full phone are only requested while this is true.
   */
  isOpen: boolean
  onClose: () => void
  /** The phone to copy, as loaded by the device list. */
  sourceDevice: DeviceCloneSource | undefined
  pbxId: number
  /**
   * Called with the id of the new phone, after `onClose`.
   */
  onSuccess: (deviceId: number) => void
  /**
   * Called if looking up the lines or creating the phone fails. An incomplete form or an
   * unavailable address doesn't get here, as those errors appear at the fields.
   */
  onError: (failure: unknown) => void
}

/** A dialog that creates a phone with the settings of another one. */
export const DeviceCloneDialog = memo(function DeviceCloneDialog({
  sourceDevice,
  ...props
}: DeviceCloneDialogProps) {
  // The key resets the form when another phone is copied.
  return sourceDevice && <CloneDialog key={sourceDevice.id} sourceDevice={sourceDevice} {...props} />
})

/**
 * Separate from the outer component because hooks can't be called conditionally:
 * `useDeviceCloneForm` needs a phone from its first render.
 */
function CloneDialog({
  isOpen,
  sourceDevice,
  ...rest
}: DeviceCloneDialogProps & { sourceDevice: DeviceCloneSource }) {
  const { t } = useTranslation()
  // `clone` collects what remains of the result: the shown values, the field errors and the
  // handlers.
  const { form, queries, models, users, lines, ...clone } = useDeviceCloneForm({
    isOpen,
    sourceDevice,
    ...rest,
  })
  // These are the normalized values, not `form.values`, where the station name can be `null` and
  // the line can belong to the previous user.
  const { values } = clone
  return (
    <FormDialog
      open={isOpen}
      size="side"
      maxWidth="30rem"
      title={t('devices.clone.title')}
      description={t('devices.clone.description', { replace: { sourceLabel: sourceDevice.station_label } })}
      form={form}
      queries={queries}
      saveLabel={t('devices.clone.cloneButton')}
      canSave={clone.isComplete}
      cancelLabel={t('devices.common.cancel')}
      onClose={clone.close}
    >
      <div data-wide className={styles.fields}>
        <ModelSelect
          required
          value={values.device_model}
          models={models}
          onChange={device_model => device_model && form.change({ device_model })}
          error={form.getError('device_model')}
        />
        <MacAddressInput
          required
          value={values.device_mac_address}
          onChange={clone.changeAddress}
          onBlur={clone.checkAddress}
          onEnterKey={form.submit}
          error={clone.macError}
          validating={clone.isCheckingMac}
        />
        <FormField required label={t('devices.form.assignedUser')} error={form.getError('assigned_user')}>
          <Dropdown
            items={users}
            selectedValue={values.assigned_user}
            placeholder={t('devices.common.none')}
            onSelect={assigned_user => clone.changeOwner({ assigned_user })}
          />
        </FormField>
        <FormField required label={t('devices.form.primaryLineExtension')} error={clone.lineError}>
          <Dropdown
            items={lines}
            selectedValue={values.primary_extension}
            placeholder={t('devices.common.none')}
            onSelect={primary_extension => clone.changeOwner({ primary_extension })}
          />
        </FormField>
        <FormField required label={t('devices.form.stationName')} error={form.getError('station_label')}>
          <VantriInput
            placeholder={t('devices.clone.stationLabelPlaceholder')}
            value={values.station_label}
            onChange={({ target }) => form.change({ station_label: target.value })}
          />
        </FormField>
      </div>
    </FormDialog>
  )
}
