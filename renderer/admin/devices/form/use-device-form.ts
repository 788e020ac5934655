import { useCallback, useMemo, useReducer, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useDeletedExtensionIds } from '@/core/records/extensions'
import type { Device } from '@/core/service/devices'
import { useRecordForm } from '@/ui/fields/record-form'
import type { PhoneKey } from '../key-layout'
import { useMacAddressCheck } from '../use-mac-check'
import { getInvalidFieldErrors, getMissingFieldErrors } from './device-errors'
import { getPageCountForKeys, getPhoneKeyCount, isWifiOnlyModel } from './device-model-rules'
import {
  type DeviceFieldValues,
  getExtensionIds,
  type NormalizedDeviceFieldValues,
  type SelectedId,
  toDeviceFieldValues,
} from './device-values'
import { getChangesAfterOwnerSelection, normalizeDeviceFieldValues } from './normalize-device'
import { useSaveDevice } from './save-device'
import { useDeviceFieldOptions } from './use-device-options'

/** Identifies the button that saves the phone and reboots it. */
export const SAVE_AND_REBOOT_BUTTON_VALUE = 'reboot'

export type DeviceFormState = ReturnType<typeof useDeviceForm>

interface DeviceFormOptions {
  pbxId: number
  /** The stored phone, or `undefined` for a new one. */
  device: Device | undefined
  isStaff: boolean
}

export function useDeviceForm({ pbxId, device, isStaff }: DeviceFormOptions) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const loadedOptions = useDeviceFieldOptions(pbxId)
  const { pbxTimeZone, lines } = loadedOptions
  const saved = useMemo(() => toDeviceFieldValues(device, pbxTimeZone), [device, pbxTimeZone])
  /** The extensions that the user has selected. A colleague may delete one before the phone is saved. */
  const [selectedExtensionIds, addSelectedExtensions] = useReducer(addToSet, new Set<number>())
  const deletedExtensionIds = useDeletedExtensionIds(pbxId, [
    ...getExtensionIds(saved),
    ...selectedExtensionIds,
  ])
  const options = { ...loadedOptions, deletedExtensionIds, isNewDevice: !device }
  const mac = useMacAddressCheck({
    pbxId,
    deviceId: device?.id,
    messages: { invalid: t('devices.form.macInvalid'), alreadyInUse: t('devices.form.macAlreadyInUse') },
  })
  const [hasKeyProblem, setHasKeyProblem] = useState(false)
  const save = useSaveDevice({ pbxId, device, saved, isStaff, records: options })
  const leave = () => navigate(AppRoute.DEVICES)

  const findModel = (id: SelectedId) => options.models?.find(model => model.id === id)
  const validate = (values: NormalizedDeviceFieldValues) => {
    const missingFieldErrors = getMissingFieldErrors(t, values, options)
    const invalidFieldErrors = getInvalidFieldErrors(t, values, { lines, macError: mac.error, hasKeyProblem })
    return {
      missingFieldErrors,
      invalidFieldErrors,
      allErrors: { ...missingFieldErrors, ...invalidFieldErrors },
    }
  }

  const form = useRecordForm({
    saved,
    validate: enteredValues => validate(normalizeDeviceFieldValues(enteredValues, options)).allErrors,
    save: async (enteredValues, changes, saveButton) => {
      // `mac.check` shows below the field why an address is invalid or already in use.
      if (!(await mac.check(enteredValues.device_mac_address)))
        throw new Error('No phone may have this address.')
      await save({
        values: enteredValues,
        changes,
        reboots: saveButton === SAVE_AND_REBOOT_BUTTON_VALUE,
      })
    },
    ...(!device && { onSaved: leave }),
  })
  const { change } = form
  const { buttons: storedKeys } = saved
  // The callback is memoized, so that typing in another field doesn't render up to a hundred keys again.
  const changeKeys = useCallback(
    (buttons: readonly PhoneKey[]) => {
      const changedKeys = buttons.filter(key => !storedKeys.includes(key))
      addSelectedExtensions(getExtensionIds({ changedKeys }))
      change({ changedKeys })
    },
    [change, storedKeys],
  )
  const values = normalizeDeviceFieldValues(form.values, options)
  const { missingFieldErrors, invalidFieldErrors, allErrors } = validate(values)
  const model = findModel(values.device_model)
  // While options are loading, values of a stored phone may only seem to be missing.
  const showsAllErrors = device !== undefined && options.hasLoaded

  return {
    ...form,
    values,
    model,
    options,
    mac,
    leave,
    /** The other fields depend on the model, so it is selected first. */
    disabled: values.device_model === '',
    setHasKeyProblem,
    lineKeys: getPhoneKeyCount(model, values.pages),
    /** The errors that prevent saving a stored phone. */
    saveErrors: showsAllErrors ? [...new Set(Object.values(allErrors))] : [],
    getError: (field: keyof DeviceFieldValues) =>
      invalidFieldErrors[field] ??
      (showsAllErrors ? missingFieldErrors[field] : undefined) ??
      form.getError(field),
    changeKeys,
    changeModel: (id: SelectedId) => {
      // With the model of the stored phone, its pages and its Wi-Fi return too.
      const isStoredModel = id === saved.device_model
      const pages = isStoredModel
        ? saved.pages
        : getPageCountForKeys(findModel(id), values.buttons, values.pages)
      const wasWifiOnly = isWifiOnlyModel(saved.device_model, findModel(saved.device_model))
      form.change({
        device_model: id,
        // The next model can be connected by cable.
        ...(wasWifiOnly && { wifi_enabled: isStoredModel && saved.wifi_enabled }),
        ...(device ? { pages } : { changedKeys: [] }),
      })
    },
    changeOwner: (selection: Partial<Pick<DeviceFieldValues, 'assigned_user' | 'primary_extension'>>) => {
      const changes = getChangesAfterOwnerSelection(selection, values, options, device && saved)
      addSelectedExtensions(getExtensionIds(changes))
      change(changes)
    },
    changeAddress: (device_mac_address: string) => {
      mac.clear()
      form.change({ device_mac_address })
    },
  }
}

function addToSet(ids: ReadonlySet<number>, newIds: readonly number[]): ReadonlySet<number> {
  return new Set([...ids, ...newIds])
}
