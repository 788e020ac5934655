import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { getRefetchIntervalIfFailed } from '@/core/cache/query-client'
import { useUserSession } from '@/core/session/use-user-session'
import { staffPbxSystemSettingsQuery } from '@/core/settings/system-settings'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { staffPbxRecordQuery } from './pbx-settings-queries'
import { StaffPbxSettingsEditor } from './settings-editor'

/** The settings of a PBX that only the service's staff can change. */
export function PbxSettingsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <PbxSettingsLoader pbxId={pbxId} />
}

function PbxSettingsLoader({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const pbx = useQuery({ ...staffPbxRecordQuery(pbxId), refetchInterval: getRefetchIntervalIfFailed })
  const settings = useQuery({
    ...staffPbxSystemSettingsQuery(pbxId),
    refetchInterval: getRefetchIntervalIfFailed,
  })
  const unavailableQuery = [pbx, settings].find(({ isError, data }) => isError || data === undefined)
  return (
    <>
      <QueryContent
        query={{ ...(unavailableQuery ?? pbx), data: unavailableQuery === undefined || undefined }}
        loading={<LoadingState title={t('pbxSettings.loading')} />}
        errorTitle={t('pbxSettings.loadError.title')}
      >
        {() => null}
      </QueryContent>
      {pbx.data && settings.data && (
        // The form is hidden instead of unmounted after an error, so that unsaved changes are kept.
        <div hidden={unavailableQuery !== undefined}>
          <StaffPbxSettingsEditor pbxId={pbxId} pbx={pbx.data} settings={settings.data} />
        </div>
      )}
    </>
  )
}
