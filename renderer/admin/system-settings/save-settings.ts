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

/** Returns a function that passes the current settings to `change`, and saves the changes that `change` returns. */
export function useSaveSystemSettings(pbxId: number) {
  const { t } = useTranslation()
  const { mutateAsync } = useMutation({
    mutationFn: async (change: (current: SystemSettings) => Partial<SystemSettings>) => {
      const { getSystemSettings, updateSystemSettings } = getApiFamilies().systemSettings
      const sentChanges = change(unwrapResponse(await getSystemSettings(pbxId)))
      const saved = unwrapResponse(await updateSystemSettings(pbxId, sentChanges))
      await updateCachedRecord(systemSettingsQuery(pbxId).queryKey, { ...sentChanges, ...saved })
    },
    onSuccess: () => showSuccessToast({ message: t('systemSettings.toast.saveSuccess') }),
    onError: failure => showApiErrorToast(failure, { title: t('systemSettings.toast.saveError') }),
    onSettled: () => void invalidateRecords('systemSettings'),
  })
  return mutateAsync
}
