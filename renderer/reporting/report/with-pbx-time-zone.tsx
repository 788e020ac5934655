import { getLocalTimeZone } from '@internationalized/date'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import type { ReportName } from './report-body'

/** The PBX whose calls a report counts, and the time zone for its days. */
export interface ReportedPbx {
  pbxId: number
  timeZone: string
}

interface WithPbxTimeZoneProps {
  report: ReportName
  children: (pbx: ReportedPbx) => ReactNode
}

/**
 * Renders a report once the time zone of the PBX has loaded, because it starts with today's calls there. A PBX without
 * a time zone uses that of the browser.
 */
export function WithPbxTimeZone({ report, children }: WithPbxTimeZoneProps) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const timeZone = usePbxTimeZone(pbxId)
  if (pbxId === undefined) return null
  return (
    <QueryContent
      query={timeZone}
      loading={<CenteredMessage message={t('dashboards.gettingPbx')} />}
      errorTitle={t(`${report}.dashboard.errorText`)}
    >
      {zone => children({ pbxId, timeZone: zone ?? getLocalTimeZone() })}
    </QueryContent>
  )
}
