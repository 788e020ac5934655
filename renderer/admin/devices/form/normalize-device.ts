// Derives the values that would be saved from those that the user selected.
import type { PhoneBook } from '@/core/service/devices'
import type { DeviceModel } from '../device-queries'
import { cleanUpPhoneKeyExtensions, replacePhoneKeys } from '../key-layout'
import { normalizeFeaturesForModel } from './device-model-rules'
import { generateDeviceName, getSelectedOrFirstLineOfUser, type UsersAndLines } from './device-owner-rules'
import type { DeviceFieldValues, NormalizedDeviceFieldValues } from './device-values'

/** The data that values are derived from. The lists are `undefined` until they have loaded. */
export interface DeviceFormRecords extends UsersAndLines {
  isNewDevice: boolean
  models: readonly DeviceModel[] | undefined
  directories: readonly PhoneBook[] | undefined
  deletedExtensionIds: ReadonlySet<number>
}

/** Adjusts the values to the model, the user and the line, and adds the defaults that depend on other records. */
export function normalizeDeviceFieldValues(
  values: DeviceFieldValues,
  records: DeviceFormRecords,
): NormalizedDeviceFieldValues {
  const { assigned_user, corporate_directory, station_label } = values
  const { isNewDevice, models, lines, directories, deletedExtensionIds } = records
  const hasLine = values.primary_extension !== '' && !deletedExtensionIds.has(values.primary_extension)
  // A stored line is kept even if it is inactive or belongs to another user: the phone still rings for it.
  const primary_extension = hasLine
    ? values.primary_extension
    : getSelectedOrFirstLineOfUser('', assigned_user, lines)
  return {
    ...values,
    ...normalizeFeaturesForModel(
      values,
      models?.find(({ id }) => id === values.device_model),
    ),
    primary_extension,
    corporate_directory: corporate_directory || (isNewDevice && directories?.[0]?.id) || '',
    buttons: cleanUpPhoneKeyExtensions(
      replacePhoneKeys(values.buttons, values.changedKeys),
      deletedExtensionIds,
    ),
    station_label: station_label ?? generateDeviceName(records, assigned_user, primary_extension),
  }
}

type Owner = Pick<DeviceFieldValues, 'assigned_user' | 'primary_extension'>

/**
 * Returns the values that change with another user or line. A generated name is generated again. With the user of the
 * stored phone, its line returns too.
 */
export function getChangesAfterOwnerSelection(
  change: Partial<Owner>,
  { station_label, assigned_user, primary_extension }: NormalizedDeviceFieldValues,
  usersAndLines: UsersAndLines,
  stored?: Owner,
): Partial<DeviceFieldValues> {
  const hasGeneratedName =
    station_label === generateDeviceName(usersAndLines, assigned_user, primary_extension)
  return {
    // Replaces the previously selected line. Otherwise it would return when its user is selected again.
    primary_extension:
      stored && change.assigned_user === stored.assigned_user
        ? stored.primary_extension
        : getSelectedOrFirstLineOfUser(
            primary_extension,
            change.assigned_user ?? assigned_user,
            usersAndLines.lines,
          ),
    ...change,
    ...((hasGeneratedName || station_label.trim() === '') && { station_label: null }),
  }
}
