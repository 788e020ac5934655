import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { appToaster, showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import type { StaffPbxRecord } from '@/core/service/staff-pbx-settings'
import type { StaffPbxSystemSettings } from '@/core/service/system-settings'
import { reloadSessionIfCurrentPbx } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { staffPbxSystemSettingsQuery } from '@/core/settings/system-settings'
import { useRecordForm } from '@/ui/fields/record-form'
import { findPbxSettingsError } from './check-settings'
import { phoneNumberRecordByNumberQuery, staffPbxRecordQuery } from './pbx-settings-queries'
import {
  getPbxSettingsChanges,
  type PbxSettingsFormValues,
  resolveStoredPhoneNumber,
  toPbxSettingsFormValues,
} from './settings-values'

interface SettingsFormOptions {
  pbxId: number
  pbx: StaffPbxRecord
  settings: StaffPbxSystemSettings
  onSaved: () => void
}

/** A form for two records. Saving sends the changed fields of each, those of the PBX first. */
export function usePbxSettingsForm({ pbxId, pbx, settings, onSaved }: SettingsFormOptions) {
  const { t } = useTranslation()
  const stored = toPbxSettingsFormValues(pbx, settings)
  const callerId = useStoredNumber(pbxId, stored.default_caller_id)
  const faxNumber = useStoredNumber(pbxId, stored.default_send_fax_number)

  const { mutateAsync } = useMutation({
    mutationFn: async (values: PbxSettingsFormValues) => {
      const { staffPbxSettings, systemSettings } = getApiFamilies()
      const changes = getPbxSettingsChanges(stored, values)
      const savedPbx =
        hasFields(changes.pbx) && unwrapResponse(await staffPbxSettings.updatePbx(pbxId, changes.pbx))
      const savedSettings =
        hasFields(changes.settings) &&
        unwrapResponse(await systemSettings.updateSystemSettingsV2(pbxId, changes.settings))
      // The cache is updated after both requests, so that saving again after a failure repeats both.
      await updateCachedRecord(staffPbxRecordQuery(pbxId).queryKey, { ...changes.pbx, ...savedPbx })
      await updateCachedRecord(staffPbxSystemSettingsQuery(pbxId).queryKey, {
        ...changes.settings,
        ...savedSettings,
      })
      // The session contains the name of the PBX, and the settings that decide which pages exist.
      if (savedPbx || savedSettings) reloadSessionIfCurrentPbx(getApiFamilies(), pbxId)
    },
    onMutate: values => {
      if (values.default_time_zone === stored.default_time_zone) return
      appToaster.create({
        type: 'warning',
        title: t('pbxSettings.toast.timezoneChanged.title'),
        description: t('pbxSettings.toast.timezoneChanged.description'),
        duration: 5_000,
      })
    },
    onSuccess: () => {
      showSuccessToast({ message: t('pbxSettings.toast.saveSuccess') })
      void invalidateRecords('systemSettings')
      onSaved()
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('pbxSettings.toast.saveError.title'),
        defaultDescription: t('pbxSettings.toast.saveError.description'),
      }),
  })
  return useRecordForm<PbxSettingsFormValues>({
    saved: { ...stored, default_caller_id: callerId, default_send_fax_number: faxNumber },
    validate: values => {
      const fieldError = findPbxSettingsError(t, values)
      return fieldError ? { [fieldError.field]: fieldError.message } : {}
    },
    // The form shows some stored numbers in another format, which is not a change.
    save: (_values, changes) => mutateAsync({ ...stored, ...changes }),
  })
}

/** Returns the stored number in the format of its record, once that has loaded. */
function useStoredNumber(pbxId: number, stored: string | null): string | null {
  const { data: record } = useQuery({
    ...phoneNumberRecordByNumberQuery(pbxId, stored ?? ''),
    enabled: stored !== null,
  })
  return resolveStoredPhoneNumber(stored, record)
}

function hasFields(changes: object): boolean {
  return Object.keys(changes).length > 0
}
