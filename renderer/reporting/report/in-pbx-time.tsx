import { getLocalTimeZone } from '@internationalized/date'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-state'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { Loaded } from '@/ui/placeholder/loaded'
import { CenteredMessage } from '@/ui/text/centered-message'
import type { ReportName } from './report-body'

/** Whose calls are counted, and by which clock. */
export interface ReportedPbx {
  pbxId: number
  timeZone: string
}

interface InPbxTimeProps {
  report: ReportName
  children: (pbx: ReportedPbx) => ReactNode
}

/** A report begins with today, and which day that is only the PBX knows; without a zone it is the reader's. */
export function InPbxTime({ report, children }: InPbxTimeProps) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const timeZone = usePbxTimeZone(pbxId)
  if (pbxId === undefined) return null
  return (
    <Loaded
      query={timeZone}
      loading={<CenteredMessage message={t('dashboards.gettingPbx')} />}
      errorTitle={t(`${report}.dashboard.errorText`)}
    >
      {zone => children({ pbxId, timeZone: zone ?? getLocalTimeZone() })}
    </Loaded>
  )
}
