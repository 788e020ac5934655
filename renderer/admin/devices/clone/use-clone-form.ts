import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useRecordForm } from '@/ui/fields/record-form'
import { cloneDevice } from '../device-changes'
import {
  deviceModelsQuery,
  deviceQuery,
  phoneLinesQuery,
  phoneUsersQuery,
  sharedVoicemailBoxesQuery,
} from '../device-queries'
import { countLineKeys } from '../form/device-model-rules'
import {
  generateDeviceName,
  getLinesOfUser,
  hasLinesWithUsers,
  normalizeLineForUser,
} from '../form/device-owner-rules'
import type { SelectedId } from '../form/device-values'
import { useMacAddressCheck } from '../use-mac-check'
import { copyPhoneKeys, type DeviceCloneSource, toClonedDeviceDraft } from './clone-draft'
import { getDeviceLineOptions, getDeviceUserOptions } from './clone-options'

interface CloneFormOptions {
  isOpen: boolean
  onClose: () => void
  sourceDevice: DeviceCloneSource
  pbxId: number
  onSuccess: (deviceId: number) => void
  onError: (failure: unknown) => void
}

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
  const source = useQuery({ ...deviceQuery(pbxId, sourceDevice.id), enabled: isOpen })
  const catalogue = useQuery({ ...deviceModelsQuery(), enabled: isOpen })
  const people = useQuery({ ...phoneUsersQuery(pbxId), enabled: isOpen })
  const allLines = useQuery({ ...phoneLinesQuery(pbxId), enabled: isOpen })
  const boxes = useQuery({ ...sharedVoicemailBoxesQuery(pbxId), enabled: isOpen })
  const mac = useMacAddressCheck({
    pbxId,
    messages: { invalid: t('devices.form.macInvalid'), alreadyInUse: t('devices.form.macAlreadyInUse') },
  })
  const models = catalogue.data
  const colleagues = { users: people.data, lines: allLines.data }

  const settle = (typed: CloneFields) => {
    const { assigned_user, station_label } = typed
    const chosen = normalizeLineForUser(typed.primary_extension, assigned_user, colleagues.lines)
    // The line may have been deleted while the dialog was open.
    const primary_extension = colleagues.lines?.some(({ id }) => id === chosen) ? chosen : ''
    return {
      ...typed,
      primary_extension,
      station_label: station_label ?? generateDeviceName(colleagues, assigned_user, primary_extension),
    }
  }
  const check = (typed: CloneFields) => {
    const now = settle(typed)
    return {
      device_model: models?.some(({ id }) => id === now.device_model)
        ? undefined
        : t('devices.form.modelRequired'),
      device_mac_address: now.device_mac_address.trim() ? undefined : t('devices.form.macRequired'),
      assigned_user: now.assigned_user ? undefined : t('devices.form.assignedUserRequired'),
      primary_extension: now.primary_extension ? undefined : t('devices.form.primaryLineExtensionRequired'),
      station_label: now.station_label.trim() ? undefined : t('devices.form.stationNameRequired'),
    }
  }

  const form = useRecordForm({
    saved: useMemo(() => startClone(sourceDevice, models), [sourceDevice, models]),
    check,
    save: async (typed: CloneFields) => {
      const { primary_extension, assigned_user, ...texts } = settle(typed)
      const model = models?.find(({ id }) => id === typed.device_model)
      // If this check fails, its error is shown below the field.
      const isFree = await mac.check(typed.device_mac_address)
      if (!isFree || !model || !source.data || !primary_extension || !assigned_user) {
        throw new Error('This phone cannot be copied yet.')
      }
      const draft = toClonedDeviceDraft({ ...texts, primary_extension, assigned_user }, source.data, model)
      try {
        return await cloneDevice(pbxId, {
          draft,
          buttons: copyPhoneKeys(source.data.buttons ?? [], primary_extension, {
            lineIds: new Set(colleagues.lines?.map(({ id }) => id)),
            boxIds: boxes.data && new Set(boxes.data.map(({ id }) => id)),
          }),
          modelHasSidecar: model.sidecar_supported,
          maxLineKeys: countLineKeys(model, draft.pages || ''),
        })
      } catch (failure) {
        onError(failure)
        throw failure
      }
    },
    onSaved: ({ id }) => {
      onClose()
      onSuccess(id)
    },
  })

  const values = settle(form.values)
  const hasNoLine =
    values.assigned_user !== '' &&
    hasLinesWithUsers(colleagues.lines) &&
    getLinesOfUser(colleagues.lines, values.assigned_user).length === 0
  return {
    // The device list shows the error of a failed request (`onError`), so the form must not repeat it.
    form: { ...form, refusal: undefined },
    queries: [source, catalogue, people, allLines],
    values,
    models: models ?? [],
    users: useMemo(
      () => getDeviceUserOptions({ users: people.data, lines: allLines.data }),
      [people.data, allLines.data],
    ),
    lines: useMemo(
      () => getDeviceLineOptions(allLines.data, values.assigned_user),
      [allLines.data, values.assigned_user],
    ),
    isComplete: form.isComplete && !mac.error,
    macError: mac.error ?? form.findError('device_mac_address'),
    isCheckingMac: mac.isChecking,
    lineError: hasNoLine ? t('devices.form.noExtensionsForUser') : form.findError('primary_extension'),
    /** Checks the MAC address, unless it already has an error. */
    checkAddress: () => {
      if (!mac.error) void mac.check(values.device_mac_address)
    },
    changeAddress: (device_mac_address: string) => {
      mac.clear()
      form.change({ device_mac_address })
    },
    /** Changes the user or the line. A generated name is generated again, an entered one is kept. */
    changeOwner: (change: Partial<Pick<CloneFields, 'assigned_user' | 'primary_extension'>>) => {
      const proposed = generateDeviceName(colleagues, values.assigned_user, values.primary_extension)
      const isOwn = values.station_label.trim() !== '' && values.station_label !== proposed
      form.change(isOwn ? change : { ...change, station_label: null })
    },
    close: () => {
      mac.clear()
      onClose()
    },
  }
}

function startClone(source: DeviceCloneSource, models: readonly { id: number }[] | undefined): CloneFields {
  const isKnown = models?.some(({ id }) => id === source.device_model)
  return {
    device_model: isKnown ? source.device_model : (models?.[0]?.id ?? source.device_model),
    device_mac_address: '',
    assigned_user: source.assigned_user?.id ?? '',
    primary_extension: source.primary_extension?.id ?? '',
    station_label: null,
  }
}
