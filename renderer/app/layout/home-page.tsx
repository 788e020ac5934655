// The layout around all pages of a signed-in user. It stays mounted when another page opens.
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Outlet, useLocation, useNavigation } from 'react-router'
import { GlobalEffects } from '@/app/connection/global-effects'
import { ShellMessageHandler } from '@/app/links/shell-message-handler'
import { setCrashReportIdentity } from '@/core/logging/crash-reports'
import { Logger } from '@/core/logging/logger'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER, parsePbxId } from '@/core/page/pbx-parameter'
import { useUserSession } from '@/core/session/use-user-session'
import { Toasters } from '@/ui/toast/toasters'
import { BannerStack } from '../banners/banner-stack'
import { GlobalDialogs } from '../global-dialogs/global-dialogs'
import { MainNavigation } from '../navigation/main-navigation'
import { isNavPathActive } from '../navigation/nav-path'
import { PbxQuerySwitch } from '../pbx-switching/pbx-query-switch'
import { PendingPbxSwitchHandler } from '../pbx-switching/pending-pbx-switch-handler'
import { TopBanner } from '../top-banner/top-banner'
import styles from './home-page.module.css'
import { PAGE_HEADING_ID, PRODUCT_TITLE, usePageTitle } from './page-title'
import { SkipLink } from './skip-link'
import { useLostLineNotice } from './use-lost-line-notice'
import { useStorageWarning } from './use-storage-warning'

const MAIN_CONTENT_ID = 'main-content'

const homePageLogger = new Logger('HomePage')

export function HomePage() {
  const { t } = useTranslation()
  return (
    <>
      <SkipLink targetId={MAIN_CONTENT_ID}>{t('nav.skipToMainContent')}</SkipLink>
      <PbxQuerySwitch />
      <PendingPbxSwitchHandler />
      <ShellMessageHandler />
      <GlobalEffects />
      <Toasters />
      <CrashReportIdentity />
      <StorageWarning />
      <LostLineNotice />
      <PageProgress />
      <div className={styles.window}>
        <BannerStack />
        <TopBanner />
        <div className={styles.row}>
          <MainNavigation />
          <PageArea />
        </div>
      </div>
      <GlobalDialogs />
    </>
  )
}

/** Adds the current user, extension and PBX to the crash reports. */
function CrashReportIdentity() {
  const sessionUser = useUserSession(session => session.sessionUser)
  const extension = useUserSession(session => session.currentUserExtension)
  const pbx = useUserSession(session => session.pbx)
  useEffect(() => {
    if (!sessionUser || !pbx) return
    homePageLogger.debug(`Analytics initialized: ${sessionUser.id}, ${extension?.id}, ${pbx.id}`)
    setCrashReportIdentity(sessionUser, extension, pbx)
  }, [sessionUser, extension, pbx])
  return null
}

function StorageWarning() {
  useStorageWarning()
  return null
}

function LostLineNotice() {
  useLostLineNotice()
  return null
}

/** Shows that the script of a page is loading. */
function PageProgress() {
  const { t } = useTranslation()
  const isLoading = useNavigation().state === 'loading'
  return (
    isLoading && (
      <div role="progressbar" aria-label={t('router.loadingContent')} className={styles.progress} />
    )
  )
}

function PageArea() {
  const pbxId = useUserSession(session => session.pbxId)
  const pbxName = useUserSession(session => session.pbx?.name)
  const { pathname, search } = useLocation()
  const isAdministration = isNavPathActive(pathname, AppRoute.ADMIN)
  // After a link to another PBX, `PbxQuerySwitch` replaces the address. Until then no page is rendered, because the
  // record in the address belongs to the other PBX.
  const linkedPbxId = parsePbxId(new URLSearchParams(search).get(PBX_ID_PARAMETER))
  const isLinkToOtherPbx = linkedPbxId !== undefined && linkedPbxId !== pbxId
  const { pageName } = usePageTitle({ pbxName, mainContentId: MAIN_CONTENT_ID })
  return (
    <main id={MAIN_CONTENT_ID} tabIndex={-1} className={styles.page}>
      <h1 id={PAGE_HEADING_ID} tabIndex={-1} className="visually-hidden">
        {pageName ?? PRODUCT_TITLE}
      </h1>
      {/* Switching the PBX remounts the page. The administration stays open and remounts only its section. */}
      {!isLinkToOtherPbx && <Outlet key={isAdministration ? 'admin' : pbxId} />}
    </main>
  )
}
