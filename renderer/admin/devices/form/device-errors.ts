// Validation of the device form.
import type { TFunction } from 'i18next'
import { validateDeviceTransport } from '../transport-rule'
import { getSelectableLinesOfUser, hasAnyLineUser } from './device-owner-rules'
import type { DeviceFieldValues, NormalizedDeviceFieldValues } from './device-values'
import type { DeviceFormRecords } from './normalize-device'

type FieldErrors = Partial<Record<keyof DeviceFieldValues, string | undefined>>

/** Returns an error for each required field that is empty. A stored phone may lack a directory. */
export function getMissingFieldErrors(
  t: TFunction,
  values: NormalizedDeviceFieldValues,
  { isNewDevice }: Pick<DeviceFormRecords, 'isNewDevice'>,
): FieldErrors {
  const errors: FieldErrors = {
    device_model: t('devices.form.modelRequired'),
    device_mac_address: t('devices.form.macRequired'),
    assigned_user: t('devices.form.assignedUserRequired'),
    ...(isNewDevice && { corporate_directory: t('devices.form.directoryRequired') }),
    station_label: t('devices.form.stationNameRequired'),
    primary_extension: t('devices.form.primaryLineExtensionRequired'),
  }
  return Object.fromEntries(
    Object.entries(errors).filter(([field]) => String(Reflect.get(values, field)).trim() === ''),
  )
}

interface ValidationContext extends Pick<DeviceFormRecords, 'lines'> {
  /** The error that the check of the MAC address found. */
  macError: string | undefined
  /** Whether the editor shows a key with an error. Keys that it doesn't show can't be corrected. */
  hasKeyProblem: boolean
}

/** Returns the errors of fields that are invalid or don't fit together. */
export function getInvalidFieldErrors(
  t: TFunction,
  values: NormalizedDeviceFieldValues,
  { lines, macError, hasKeyProblem }: ValidationContext,
): FieldErrors {
  const { assigned_user, transport, server_group_host } = values
  const hasNoLine =
    values.primary_extension === '' &&
    assigned_user !== '' &&
    hasAnyLineUser(lines) &&
    getSelectableLinesOfUser(lines, assigned_user).length === 0
  const transportError = validateDeviceTransport(transport, server_group_host)
  return {
    ...(hasNoLine && { primary_extension: t('devices.form.noExtensionsForUser') }),
    ...(transportError && { server_group_host: transportError }),
    ...(macError && { device_mac_address: macError }),
    ...(hasKeyProblem && { buttons: t('devices.form.buttonConfigurationInvalid') }),
  }
}
