import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import type { SystemSettings } from '@/core/service/system-settings'
import { getApiFamilies } from '@/core/session/use-api'
import { systemSettingsQuery } from '@/core/settings/system-settings'

/** Returns a function that saves the changed settings. All others may have been changed by a colleague. */
export function useSaveSystemSettings(pbxId: number) {
  const { t } = useTranslation()
  const { mutateAsync } = useMutation({
    mutationFn: async (changes: Partial<SystemSettings>) => {
      const { updateSystemSettings } = getApiFamilies().systemSettings
      const saved = unwrapResponse(await updateSystemSettings(pbxId, changes))
      await updateCachedRecord(systemSettingsQuery(pbxId).queryKey, { ...changes, ...saved })
    },
    onSuccess: () => showSuccessToast({ message: t('systemSettings.toast.saveSuccess') }),
    onError: failure => showApiErrorToast(failure, { title: t('systemSettings.toast.saveError') }),
    onSettled: () => void invalidateRecords('systemSettings'),
  })
  return mutateAsync
}
