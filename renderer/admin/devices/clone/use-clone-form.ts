/*
 * Holds the state of the clone dialog and creates the new phone. The form stores what the user
 * entered, and `normalizeValues` derives the line and the name from it for display, validation and
 * saving, so that these three agree. Saving checks the address, converts the settings, fetches the
 * current lines and deleted extensions, and then sends the phone with its keys. The address check
 * keeps its own error beside those of the form, and both are merged in the result.
 */
import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { fetchDeletedExtensionIds } from '@/core/records/extensions'
import { useRecordForm } from '@/ui/fields/record-form'
import { saveClonedDevice } from '../device-changes'
import { deviceModelsQuery, deviceOwnerOptionsQuery, deviceQuery, phoneLinesQuery } from '../device-queries'
import { getPhoneKeyCount } from '../form/device-model-rules'
import {
  generateDeviceName,
  getSelectableLinesOfUser,
  getSelectedOrFirstLineOfUser,
  hasAnyLineUser,
} from '../form/device-owner-rules'
import type { SelectedId } from '../form/device-values'
import { getPhoneKeyExtensionIds, toPhoneKeys } from '../key-layout'
import { useMacAddressCheck } from '../use-mac-check'
import { getDeviceLineOptions, getDeviceUserOptions } from './clone-options'
import { type DeviceCloneSource, toClonedDeviceSettings, toClonedPhoneKeys } from './cloned-device'

interface CloneFormOptions {
  isOpen: boolean
  onClose: () => void
  sourceDevice: DeviceCloneSource
  pbxId: number
  onSuccess: (deviceId: number) => void
  onError: (failure: unknown) => void
}

/**
 * The raw entries. An empty string means that nothing is selected, and the line may not fit the
 * user until `normalizeValues` has run.
 */
interface CloneFields {
  device_model: SelectedId
  device_mac_address: string
  assigned_user: SelectedId
  primary_extension: SelectedId
  /** `null` while the name is generated from the user and the line. */
  station_label: string | null
}

export function useDeviceCloneForm({
  isOpen,
  onClose,
  sourceDevice,
  pbxId,
  onSuccess,
  onError,
}: CloneFormOptions) {
  const { t } = useTranslation()
  // `sourceDevice` has only the few fields of the device list. The copy also needs the other
  // settings and the keys, which this request loads.
  const sourceQuery = useQuery({ ...deviceQuery(pbxId, sourceDevice.id), enabled: isOpen })
  const modelsQuery = useQuery({ ...deviceModelsQuery(), enabled: isOpen })
  const usersQuery = useQuery({ ...deviceOwnerOptionsQuery(pbxId), enabled: isOpen })
  const linesQuery = useQuery({ ...phoneLinesQuery(pbxId), enabled: isOpen })
  const mac = useMacAddressCheck({
    pbxId,
    messages: { invalid: t('devices.form.macInvalid'), alreadyInUse: t('devices.form.macAlreadyInUse') },
  })
  const models = modelsQuery.data
  const usersAndLines = { users: usersQuery.data, lines: linesQuery.data }

  const normalizeValues = (enteredValues: CloneFields) => {
    const { assigned_user, station_label } = enteredValues
    const lineId = getSelectedOrFirstLineOfUser(
      enteredValues.primary_extension,
      assigned_user,
      usersAndLines.lines,
    )
    // The line may have been deleted while the dialog was open.
    const primary_extension = usersAndLines.lines?.some(({ id }) => id === lineId) ? lineId : ''
    return {
      ...enteredValues,
      primary_extension,
      station_label: station_label ?? generateDeviceName(usersAndLines, assigned_user, primary_extension),
    }
  }
  const check = (enteredValues: CloneFields) => {
    // A line or name that was filled in automatically counts as entered, so it causes no error.
    const normalized = normalizeValues(enteredValues)
    return {
      device_model: models?.some(({ id }) => id === normalized.device_model)
        ? undefined
        : t('devices.form.modelRequired'),
      device_mac_address: normalized.device_mac_address.trim() ? undefined : t('devices.form.macRequired'),
      assigned_user: normalized.assigned_user ? undefined : t('devices.form.assignedUserRequired'),
      primary_extension: normalized.primary_extension
        ? undefined
        : t('devices.form.primaryLineExtensionRequired'),
      station_label: normalized.station_label.trim() ? undefined : t('devices.form.stationNameRequired'),
    }
  }

  // `saved` is memoized so that it stays the same object between renders. It changes once the
  // models load, because the preselected model depends on them.
  const form = useRecordForm({
    saved: useMemo(() => getInitialValues(sourceDevice, models), [sourceDevice, models]),
    validate: check,
    save: async (enteredValues: CloneFields) => {
      const { primary_extension, assigned_user, ...texts } = normalizeValues(enteredValues)
      const model = models?.find(({ id }) => id === enteredValues.device_model)
      // `mac.check` shows below the field why an address is invalid or already in use.
      const isAddressAvailable = await mac.check(enteredValues.device_mac_address)
      // This also narrows the types for the code below. It throws outside the `try`, so `onError`
      // isn't called, and nothing has been sent to create a phone yet.
      if (!isAddressAvailable || !model || !sourceQuery.data || !primary_extension || !assigned_user) {
        throw new Error('This phone cannot be copied yet.')
      }
      const draft = toClonedDeviceSettings(
        { ...texts, primary_extension, assigned_user },
        sourceQuery.data,
        model,
      )
      // Both lookups run at the same time, and if either fails, no phone is created. `staleTime:
      // 0` makes the lines come from the service even if they are cached.
      try {
        // The lists may be older than the phone, which may have keys for new extensions.
        const [lines, deletedIds] = await Promise.all([
          queryClient.fetchQuery({ ...phoneLinesQuery(pbxId), staleTime: 0, retry: false }),
          fetchDeletedExtensionIds(pbxId, getPhoneKeyExtensionIds(toPhoneKeys(sourceQuery.data))),
        ])
        const lineIds = new Set(lines.map(({ id }) => id))
        // Without `await`, a rejected request would leave the `try` unnoticed and `onError` would
        // not be called.
        return await saveClonedDevice(pbxId, {
          draft,
          keys: toClonedPhoneKeys(sourceQuery.data, primary_extension, { lineIds, deletedIds }),
          modelHasSidecar: model.sidecar_supported,
          maxLineKeys: getPhoneKeyCount(model, draft.pages || ''),
        })
      } catch (failure) {
        onError(failure)
        // Thrown again so that the form doesn't take the phone for saved and call `onSaved`.
        throw failure
      }
    },
    onSaved: ({ id }) => {
      onClose()
      onSuccess(id)
    },
  })

  const values = normalizeValues(form.values)
  // Tells a user without lines apart from a line that simply isn't selected. Without a user, the
  // normal error for a required line applies.
  const hasNoLine =
    values.assigned_user !== '' &&
    hasAnyLineUser(usersAndLines.lines) &&
    getSelectableLinesOfUser(usersAndLines.lines, values.assigned_user).length === 0
  return {
    // The device list shows the error of a failed request (`onError`), so the form must not repeat it.
    form: { ...form, generalError: undefined },
    queries: [sourceQuery, modelsQuery, usersQuery, linesQuery],
    values,
    models: models ?? [],
    users: useMemo(
      () => getDeviceUserOptions({ users: usersQuery.data, lines: linesQuery.data }),
      [usersQuery.data, linesQuery.data],
    ),
    lines: useMemo(
      () => getDeviceLineOptions(linesQuery.data, values.assigned_user),
      [linesQuery.data, values.assigned_user],
    ),
    isComplete: form.isComplete && !mac.error,
    macError: mac.error ?? form.getError('device_mac_address'),
    isCheckingMac: mac.isChecking,
    lineError: hasNoLine ? t('devices.form.noExtensionsForUser') : form.getError('primary_extension'),
    /** Checks the MAC address, unless it already has an error. */
    checkAddress: () => {
      // The promise can be ignored because the outcome arrives through `mac.error`.
      if (!mac.error) void mac.check(values.device_mac_address)
    },
    changeAddress: (device_mac_address: string) => {
      // The earlier result belongs to the old text. If it stayed, `isComplete` would remain false
      // after the user corrects the address.
      mac.clear()
      form.change({ device_mac_address })
    },
    /** Changes the user or the line. A generated name is generated again, an entered one is kept. */
    changeOwner: (change: Partial<Pick<CloneFields, 'assigned_user' | 'primary_extension'>>) => {
      // Uses the values from before the change, as the shown name was generated from those. If it
      // reads "Ada Bakker - 201" and this gives the same, the name counts as generated and follows
      // the new owner.
      const generatedName = generateDeviceName(usersAndLines, values.assigned_user, values.primary_extension)
      // An emptied name isn't custom either, so the next change of owner fills it again.
      const hasCustomName = values.station_label.trim() !== '' && values.station_label !== generatedName
      form.change(hasCustomName ? change : { ...change, station_label: null })
    },
    // Clears the address check first, so that its error isn't still there when the dialog opens
    // again.
    close: () => {
      mac.clear()
      onClose()
    },
  }
}

function getInitialValues(
  source: DeviceCloneSource,
  models: readonly { id: number }[] | undefined,
): CloneFields {
  // If the model of the source is 12 and only 8 is offered, 8 is preselected. While the models are
  // loading, or if there are none, 12 stays, and `check` reports it as missing.
  const isKnown = models?.some(({ id }) => id === source.device_model)
  return {
    device_model: isKnown ? source.device_model : (models?.[0]?.id ?? source.device_model),
    device_mac_address: '',
    assigned_user: source.assigned_user?.id ?? '',
    primary_extension: source.primary_extension?.id ?? '',
    station_label: null,
  }
}
