import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast, showWarningToast } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { deepEqual } from '@/core/formats/deep-equal'
import { invalidateRecords } from '@/core/records/changes'
import type { Device } from '@/core/service/devices'
import type { DeviceSettingsToSave } from '../device-body'
import { createDevice, updateDevice } from '../device-changes'
import { deviceQuery, getDeviceQueryKey } from '../device-queries'
import { cleanUpPhoneKeyExtensions, type PhoneKey, toDeviceButtons } from '../key-layout'
import { type NormalizedDeviceFieldValues, toDeviceFieldValues, toDeviceSettingsBody } from './device-values'

interface SaveOptions {
  isStaff: boolean
  /** Whether the user changed the keys. */
  hasNewKeys: boolean
  maxLineKeys: number | undefined
  reboots: boolean
  /** Ids of the extensions that keys can refer to. */
  extensionIds: ReadonlySet<number> | undefined
}

/** Returns a function that saves the phone and shows a toast with the outcome. */
export function useSaveDevice(pbxId: number, device: Device | undefined) {
  const { t } = useTranslation()
  return async (
    values: NormalizedDeviceFieldValues,
    { isStaff, hasNewKeys, maxLineKeys, reboots, extensionIds }: SaveOptions,
  ) => {
    const draft = toDeviceSettingsBody(values, { isStaff })
    try {
      const keys =
        device?.buttons && !hasNewKeys
          ? cleanUpPhoneKeyExtensions(await fetchStoredKeys(pbxId, device.id), extensionIds)
          : values.buttons
      const buttons = toDeviceButtons(keys, {
        beginsWithLine: true,
        primaryExtensionId: values.primary_extension || device?.primary_extension?.id,
        includesSidecar: values.sidecar_enabled,
        maxLineKeys,
      })
      if (!device) {
        await createDevice(pbxId, { ...draft, ...(buttons.length > 0 && { buttons }) })
        showSuccessToast({ message: t('devices.toast.deviceCreated') })
        return
      }
      const body = {
        ...pickChanges(draft, device, isStaff),
        ...((hasNewKeys || device.buttons) && { buttons }),
      }
      const { device: saved, failedCommand } = await updateDevice(pbxId, device.id, body, { reboots })
      const queryKey = getDeviceQueryKey(pbxId, device.id)
      await updateCachedRecord(queryKey, saved)
      // The response doesn't contain what the phone reports after the change.
      void invalidateRecords('device')
      if (failedCommand) {
        showWarningToast({
          message: t('devices.toast.deviceUpdatedWithWarning'),
          description: t(`devices.toast.${failedCommand === 'reboot' ? 'rebootMissed' : 'reloadMissed'}`),
        })
      } else
        showSuccessToast({
          message: t(`devices.toast.${reboots ? 'deviceUpdatedRebooting' : 'deviceUpdated'}`),
        })
    } catch (failure) {
      showApiErrorToast(failure, { title: t(`devices.toast.${device ? 'updateFailed' : 'createFailed'}`) })
      throw failure
    }
  }
}

/** Fetches the latest stored keys. Saving sends all keys, so it would otherwise undo a colleague's changes. */
async function fetchStoredKeys(pbxId: number, deviceId: number): Promise<readonly PhoneKey[]> {
  const query = { ...deviceQuery(pbxId, deviceId), staleTime: 0, retry: false }
  return toDeviceFieldValues(await queryClient.fetchQuery(query), null).buttons
}

/** Returns only the changed fields: a colleague may have changed others, and the stored model may no longer exist. */
function pickChanges(draft: DeviceSettingsToSave, device: Device, isStaff: boolean): DeviceSettingsToSave {
  const stored = toDeviceSettingsBody(
    { ...toDeviceFieldValues(device, null), station_label: device.station_label ?? '' },
    { isStaff },
  )
  const changes = { ...draft }
  for (const field in stored)
    if (field !== 'has_new_config' && deepEqual(Reflect.get(draft, field), Reflect.get(stored, field)))
      Reflect.deleteProperty(changes, field)
  return changes
}
