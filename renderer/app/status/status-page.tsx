import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import { AdvancedStatusView } from './advanced/advanced-view'
import { BasicStatusView } from './basic/basic-view'
import { ReloadSessionButton } from './refresh-button'
import styles from './status-page.module.css'
import { getReturnPathAndRestoreFocus } from './status-return'
import { useReloadSession } from './use-refresh'

const TABS = ['basic', 'advanced'] as const
const PATHS = { basic: AppRoute.STATUS, advanced: AppRoute.STATUS_ADVANCED }
const LABELS = { basic: 'statusPanel.tabBasic', advanced: 'statusPanel.tabAdvanced' } as const

/** Shows the state of the app, with a simple view for users and an advanced one for the support team. */
export function StatusPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const id = useId()
  const refreshing = useReloadSession()
  const selectedTab = pathname.startsWith(AppRoute.STATUS_ADVANCED) ? 'advanced' : 'basic'
  return (
    <ModalDialog
      open
      size="sheet"
      title={t('statusPanel.title')}
      onClose={() => navigate(getReturnPathAndRestoreFocus())}
    >
      <div className={styles.bar}>
        <TabList
          id={id}
          label={t('statusPanel.tabListLabel')}
          tabs={TABS}
          selectedTab={selectedTab}
          onSelect={tab => navigate(PATHS[tab])}
          renderTab={tab => t(LABELS[tab])}
        />
        <ReloadSessionButton {...refreshing} />
      </div>
      <div
        role="tabpanel"
        id={getTabPanelId(id, selectedTab)}
        aria-labelledby={getTabId(id, selectedTab)}
        aria-busy={refreshing.state === 'refreshing' || undefined}
      >
        {selectedTab === 'advanced' ? <AdvancedStatusView /> : <BasicStatusView />}
      </div>
    </ModalDialog>
  )
}
