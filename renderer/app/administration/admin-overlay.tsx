// The administration: a dialog over the page that was open, with a menu of the sections that the user may open.
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, Outlet, useLocation, useNavigate, useNavigation } from 'react-router'
import { useAdminMenu } from '@/admin/admin-menu'
import {
  adminSectionPath,
  getAdminSection,
  pickAdminSection,
  rememberAdminSection,
} from '@/admin/admin-sections'
import { isPlainEscape } from '@/core/keyboard/key-target'
import { AppRoute } from '@/core/page/app-route'
import { useCanSwitchPbx } from '@/core/records/user-pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { PbxHeaderSwitcher } from '../pbx-switching/pbx-header-switcher'
import { AdminMenu } from './admin-menu'
import styles from './admin-overlay.module.css'
import { getAdminReturnTo } from './admin-return'
import { AdminSectionLayout } from './section-layout'

export function AdminOverlay() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const location = useLocation()
  const section = getAdminSection(location.pathname)
  // Marks the next section in the menu while its script is still loading.
  const nextLocation = useNavigation().location ?? location
  const pbxId = useUserSession(session => session.pbxId)
  const { adminMenuItems, adminMenuGroups, hasAdminItems } = useAdminMenu()
  const isAllowed = adminMenuItems.some(({ value }) => value === section)
  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (isAllowed) rememberAdminSection(section)
  }, [isAllowed, section])

  if (!hasAdminItems) return <Navigate to={AppRoute.HOME} replace />
  const fallbackSection = isAllowed ? undefined : pickAdminSection(adminMenuItems.map(({ value }) => value))
  if (fallbackSection) return <Navigate to={adminSectionPath(fallbackSection)} replace />
  return (
    <ModalDialog
      open
      size="workspace"
      title={t('baseSettings.admin')}
      controls={<CurrentPbx />}
      closeLabel={t('baseSettings.closeAdmin')}
      onClose={() => navigate(getAdminReturnTo())}
      initialFocusEl={() => content.current?.querySelector<HTMLElement>('[aria-current]') ?? null}
      closeOnEscape={event => isPlainEscape(event, content.current)}
    >
      <div ref={content} className={styles.content}>
        <AdminMenu groups={adminMenuGroups} section={getAdminSection(nextLocation.pathname)} />
        <AdminSectionLayout>
          {/* Switching the PBX remounts the section. */}
          {isAllowed && pbxId !== undefined && <Outlet key={pbxId} />}
        </AdminSectionLayout>
      </div>
    </ModalDialog>
  )
}

/** Shows a menu to switch the PBX, or only its name if the user can't switch. */
function CurrentPbx() {
  const name = useUserSession(session => session.pbx?.name)
  return useCanSwitchPbx() ? <PbxHeaderSwitcher /> : <span className={styles.pbx}>{name}</span>
}
