/*
 * Decides who gets to see the phone form and with which data. Both pages take the PBX from the
 * session and render nothing while it is missing. A new phone leads straight to the form, whereas
 * an existing one is loaded first and then handed to the same form.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, Navigate, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { deviceQuery } from './device-queries'
import { DeviceForm } from './form/device-form'

/** The form for a new phone. Only staff may add phones, so other users are redirected to the list. */
export function NewDevicePage() {
  const pbxId = useUserSession(session => session.pbxId)
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  // Checked before the role, so that nobody is redirected while the PBX is unknown.
  if (!pbxId) return null
  // `replace` keeps this page out of the history. Otherwise the back button would lead here and
  // redirect again.
  return isStaff ? <DeviceForm pbxId={pbxId} isStaff /> : <Navigate to={AppRoute.DEVICES} replace />
}

export function DevicePage() {
  const pbxId = useUserSession(session => session.pbxId)
  // A missing or non-numeric parameter becomes NaN, which fails the comparison below just like 0
  // or a negative number.
  const deviceId = Number(useParams().deviceId)
  // The key remounts the form for another phone, so no entered values carry over.
  return pbxId && deviceId > 0 ? <ExistingDevice key={deviceId} pbxId={pbxId} deviceId={deviceId} /> : null
}

/**
 * A component of its own, because hooks can't be called conditionally: the query starts only with
 * a valid PBX and phone.
 */
function ExistingDevice({ pbxId, deviceId }: { pbxId: number; deviceId: number }) {
  const { t } = useTranslation()
  const isStaff = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const device = useQuery(deviceQuery(pbxId, deviceId))
  return (
    <QueryContent
      query={device}
      loading={<LoadingState title={t('devices.form.loadingDevice')} />}
      notFound={
        <EmptyState
          title={t('resourceErrorBoundary.notFoundFallback')}
          action={<Link to={AppRoute.DEVICES}>{t('devices.common.backToList')}</Link>}
        />
      }
    >
      {loadedDevice => <DeviceForm pbxId={pbxId} device={loadedDevice} isStaff={isStaff} />}
    </QueryContent>
  )
}
