// Validation of the device form.
import type { TFunction } from 'i18next'
import { isLayoutInvalid } from '../key-layout'
import { checkTransport } from '../transport-rule'
import { getLinesOfUser, hasLineOwners } from './device-owner-rules'
import type { DeviceValues, NormalizedDeviceValues } from './device-values'
import type { DeviceFormData } from './normalize-device'

type Faults = Partial<Record<keyof DeviceValues, string | undefined>>

/** Returns an error for each required field that is empty. */
export function getMissingFieldErrors(t: TFunction, values: NormalizedDeviceValues): Faults {
  const gaps: Faults = {
    device_model: t('devices.form.modelRequired'),
    device_mac_address: t('devices.form.macRequired'),
    assigned_user: t('devices.form.assignedUserRequired'),
    corporate_directory: t('devices.form.directoryRequired'),
    station_label: t('devices.form.stationNameRequired'),
    primary_extension: t('devices.form.primaryLineExtensionRequired'),
  }
  return Object.fromEntries(
    Object.entries(gaps).filter(([field]) => String(Reflect.get(values, field)).trim() === ''),
  )
}

interface OtherFaults extends Pick<DeviceFormData, 'lines'> {
  /** The error that the check of the MAC address found. */
  macError: string | undefined
  hasKeyProblem: boolean
  maxLineKeys: number | undefined
}

/** Returns the errors of fields that are invalid or don't fit together. */
export function getConflictErrors(
  t: TFunction,
  { assigned_user, transport, server_group_host, buttons, sidecar_enabled }: NormalizedDeviceValues,
  { lines, macError, hasKeyProblem, maxLineKeys }: OtherFaults,
): Faults {
  const hasNoLine =
    assigned_user !== '' && hasLineOwners(lines) && getLinesOfUser(lines, assigned_user).length === 0
  const transportError = checkTransport(transport, server_group_host)
  const areKeysWrong =
    hasKeyProblem || isLayoutInvalid(buttons, { includesSidecar: sidecar_enabled, maxLineKeys })
  return {
    ...(hasNoLine && { primary_extension: t('devices.form.noExtensionsForUser') }),
    ...(transportError && { server_group_host: transportError }),
    ...(macError && { device_mac_address: macError }),
    ...(areKeysWrong && { buttons: t('devices.form.buttonConfigurationInvalid') }),
  }
}
