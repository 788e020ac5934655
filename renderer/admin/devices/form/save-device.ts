import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast, showWarningToast } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { deepEqual } from '@/core/formats/deep-equal'
import { invalidateRecords } from '@/core/records/changes'
import { fetchDeletedExtensionIds } from '@/core/records/extensions'
import type { Device, DeviceButton } from '@/core/service/devices'
import type { DeviceSettingsToSave } from '../device-body'
import { createDevice, updateDevice } from '../device-changes'
import { deviceQuery, getDeviceQueryKey } from '../device-queries'
import { toDeviceButtons } from '../key-layout'
import { getPhoneKeyCount } from './device-model-rules'
import {
  type DeviceFieldValues,
  getExtensionIds,
  type NormalizedDeviceFieldValues,
  toDeviceFieldValues,
  toDeviceSettingsBody,
} from './device-values'
import { type DeviceFormRecords, normalizeDeviceFieldValues } from './normalize-device'

interface SaveContext {
  pbxId: number
  /** The stored phone, or `undefined` for a new one. */
  device: Device | undefined
  /** The values of the form before the user changed them. */
  saved: DeviceFieldValues
  isStaff: boolean
  records: DeviceFormRecords
}

interface SaveRequest {
  values: DeviceFieldValues
  /** The values that the user changed. */
  changes: Partial<DeviceFieldValues>
  reboots: boolean
}

/** Returns a function that saves the phone and shows a toast with the outcome. */
export function useSaveDevice({ pbxId, device, saved, isStaff, records }: SaveContext) {
  const { t } = useTranslation()
  return async ({ values: enteredValues, changes, reboots }: SaveRequest) => {
    const values = normalizeDeviceFieldValues(enteredValues, records)
    const draft = toDeviceSettingsBody(values, { isStaff })
    try {
      if (!device) {
        const buttons = toButtons(values, records, draft)
        await createDevice(pbxId, { ...draft, ...(buttons.length > 0 && { buttons }) })
        showSuccessToast({ message: t('devices.toast.deviceCreated') })
        return
      }
      const storedValues = {
        ...normalizeDeviceFieldValues(saved, records),
        station_label: saved.station_label ?? '',
      }
      const body = pickChanges(draft, toDeviceSettingsBody(storedValues, { isStaff }))
      const hasOtherKeys =
        changes.changedKeys !== undefined ||
        values.primary_extension !== (device.primary_extension?.id ?? '') ||
        KEY_SETTINGS.some(field => field in body)
      if (hasOtherKeys) {
        const latestValues = await fetchLatestValues(pbxId, device.id, changes, records)
        body.buttons = toButtons(latestValues, records, body)
      }
      const { device: savedDevice, failedCommand } = await updateDevice(pbxId, device.id, body, { reboots })
      const queryKey = getDeviceQueryKey(pbxId, device.id)
      await updateCachedRecord(queryKey, savedDevice)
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

/** The settings that decide which keys a phone has. */
const KEY_SETTINGS = ['device_model', 'pages', 'sidecar_enabled'] as const

/**
 * Returns the keys to save. Keys that the form doesn't show are dropped only if the user has changed the model, the pages
 * or the sidecar: the stored number of pages may be missing although the phone uses several.
 */
function toButtons(
  values: NormalizedDeviceFieldValues,
  { models }: DeviceFormRecords,
  changes: DeviceSettingsToSave,
): DeviceButton[] {
  const model = models?.find(({ id }) => id === values.device_model)
  const hasOtherModel = 'device_model' in changes
  return toDeviceButtons(values.buttons, {
    beginsWithLine: true,
    primaryExtensionId: values.primary_extension || undefined,
    includesSidecar: values.sidecar_enabled || !(hasOtherModel || 'sidecar_enabled' in changes),
    maxLineKeys: hasOtherModel || 'pages' in changes ? getPhoneKeyCount(model, values.pages) : undefined,
  })
}

/** Applies the changes to the phone as it is stored now. All keys are sent, and a colleague may have changed some. */
async function fetchLatestValues(
  pbxId: number,
  deviceId: number,
  changes: Partial<DeviceFieldValues>,
  records: DeviceFormRecords,
): Promise<NormalizedDeviceFieldValues> {
  const query = { ...deviceQuery(pbxId, deviceId), staleTime: 0, retry: false }
  const values = { ...toDeviceFieldValues(await queryClient.fetchQuery(query), null), ...changes }
  const deletedExtensionIds = await fetchDeletedExtensionIds(pbxId, getExtensionIds(values))
  return normalizeDeviceFieldValues(values, { ...records, deletedExtensionIds })
}

/** Returns only the changed fields: a colleague may have changed others, and the stored model may no longer exist. */
function pickChanges(draft: DeviceSettingsToSave, stored: DeviceSettingsToSave): DeviceSettingsToSave {
  const changes = { ...draft }
  for (const field in stored)
    if (field !== 'has_new_config' && deepEqual(Reflect.get(draft, field), Reflect.get(stored, field)))
      Reflect.deleteProperty(changes, field)
  return changes
}
