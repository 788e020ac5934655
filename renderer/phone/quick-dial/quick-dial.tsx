/*
 * Switches between two lists with a pair of tabs, starting with the favorites. Just the chosen
 * list is mounted, so a change of tabs discards the local state of the other.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WebPhoneTabButton } from '../in-call/web-phone-tab-button'
import { QuickDialFavoriteList } from './favorites'
import styles from './quick-dial.module.css'
import { RecentlyDialedList } from './recently-dialed'

/** Shows the user's favorites and recently dialed contacts, with call buttons. */
export function QuickDial() {
  const { t } = useTranslation()
  // The tab names also end the translation keys, as in `quickDialView.tab.recentlyDialed`, so a
  // renamed tab needs a renamed key.
  const [tab, setTab] = useState<'favorites' | 'recentlyDialed'>('favorites')
  return (
    <>
      <div className={styles.tabs}>
        {(['favorites', 'recentlyDialed'] as const).map(name => (
          <WebPhoneTabButton
            key={name}
            isActive={tab === name}
            text={t(`quickDialView.tab.${name}`)}
            onClick={() => setTab(name)}
          />
        ))}
      </div>
      {tab === 'favorites' ? <QuickDialFavoriteList /> : <RecentlyDialedList />}
    </>
  )
}
