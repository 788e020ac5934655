import { useEffect, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import { EXTENSION_KINDS, type ExtensionListViewId, getExtensionListPath } from './extension-kinds'
import styles from './extensions-page.module.css'
import { ExtensionsList } from './list/extensions-list'
import { parseIdParams } from './list/line-filter'

type TabView = Exclude<ExtensionListViewId, 'all'>
const TABS: readonly TabView[] = EXTENSION_KINDS.map(({ view }) => view)

/** The page with the extensions of the PBX. Each kind has its own tab. */
export function ExtensionsPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const id = useId()
  const pbxId = useUserSession(session => session.pbxId)
  const [search, setSearch] = useSearchParams()
  const { state } = useLocation()
  const requestedView = search.get('view')
  const tab = TABS.find(view => view === requestedView) ?? 'lines'
  const userIds = parseIdParams([
    ...search.getAll('assignedUserFilter'),
    ...search.getAll('assignedUserFilter[]'),
  ])
  // The PBX that the users in the address belong to. These users must not filter the list of another PBX.
  const linkedPbxId: unknown = Object(state).pbxId
  const hasValidParams =
    (requestedView === 'all' || requestedView === tab) && (userIds.length === 0 || linkedPbxId !== undefined)
  useEffect(() => {
    if (hasValidParams) return
    setSearch(
      current => {
        const next = new URLSearchParams(current)
        next.set('view', requestedView === 'all' ? requestedView : tab)
        return next
      },
      { replace: true, state: { pbxId } },
    )
  }, [hasValidParams, setSearch, requestedView, tab, pbxId])
  const assignedUserIds = linkedPbxId === pbxId ? userIds : []
  if (pbxId === undefined || !hasValidParams) return null
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <h2>{t('nav.extensions')}</h2>
        <TabList
          id={id}
          className={styles.tabs}
          label={t('nav.extensions')}
          tabs={TABS}
          selectedTab={tab}
          onSelect={view => navigate(getExtensionListPath(view))}
          renderTab={view =>
            t(EXTENSION_KINDS.find(kind => kind.view === view)?.listLabel ?? 'nav.extensions')
          }
        />
      </header>
      <div
        role="tabpanel"
        id={getTabPanelId(id, tab)}
        aria-labelledby={getTabId(id, tab)}
        className={styles.panel}
      >
        <ExtensionsList
          // The key resets the list when a link selects other users.
          key={assignedUserIds.join()}
          pbxId={pbxId}
          view={requestedView === 'all' ? 'all' : tab}
          assignedUserIds={assignedUserIds}
        />
      </div>
    </div>
  )
}
