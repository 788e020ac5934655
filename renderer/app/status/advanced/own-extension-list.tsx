import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import styles from './own-extension-list.module.css'

/** Lists the user's own lines on the current PBX. Memoized, because there may be a thousand. */
export const OwnExtensionList = memo(function OwnExtensionList() {
  const { t } = useTranslation()
  const extensions = useUserSession(session => session.pbxExtensions) ?? []
  const currentId = useUserSession(session => session.currentUserExtension?.id)
  return (
    <div className={styles.extensions}>
      <h4>{`${t('statusPanel.extensions')} (${extensions.length})`}</h4>
      {extensions.length === 0 ? (
        <p>{t('statusPanel.noExtensions')}</p>
      ) : (
        <ul>
          {extensions.map(({ id, number, name, type }) => (
            <li key={id}>
              <code>{number}</code>
              <span>{name}</span>
              {id === currentId && <mark>{t('statusPanel.thisSession')}</mark>}
              <small>{formatExtensionType(type)}</small>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
})

/** Formats `ExtensionRingGroup` as "Ring Group". */
function formatExtensionType(type: string): string {
  const words = type.replace(/^Extension/, '').replace(/([a-z])([A-Z])/g, '$1 $2')
  return words.trim() || type
}
