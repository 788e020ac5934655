/*
 * Renders the current line as a button that opens a menu, with its data read from the user
 * session. A choice is handed to `confirmAndSwitchLine` or `deactivatePhone`, and the component
 * stores nothing about it itself: the button changes once the session does.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { useUserSession } from '@/core/session/use-user-session'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import { useMenu } from '@/ui/menu/use-menu'
import styles from './extension-selector.module.css'
import { confirmAndSwitchLine, deactivatePhone } from './line/change-line'
import { getLineSelectMenuItems, LineSelectMenuHeader } from './line/line-select-menu'

/** Shows the line of the web phone, with a menu that switches to another line or turns the phone off. */
export function ExtensionSelector() {
  const { t } = useTranslation()
  // A missing list counts as empty, so `findIndex` and the menu items also work while the session
  // has no extensions.
  const lines = useUserSession(session => session.pbxExtensions) ?? []
  const pbxName = useUserSession(session => session.pbx?.name)
  const current = useUserSession(session => session.currentUserExtension)
  // The `undefined` value marks this item: `onSelect` treats a missing line as the request to turn
  // the phone off.
  const deactivate: MenuItemDefinition<Extension | undefined> = {
    value: undefined,
    content: <MenuListItem isDestructive primaryText={t('extensionSelector.deactivateWebPhone')} />,
  }
  const { isOpen, trigger, menu } = useMenu<Extension | undefined>({
    // Deactivation must stay last. `initialFocusIndex` is a position in `lines`, which fits the
    // menu only while the line items come first. It is -1 if the current line isn't in the list.
    items: () => [...getLineSelectMenuItems(lines), deactivate],
    header: <LineSelectMenuHeader title={t('extensionSelector.selectExtension')} pbxName={pbxName} />,
    headerWrapperVariant: 'divided',
    initialFocusIndex: lines.findIndex(({ id }) => id === current?.id),
    menuOptions: { width: 'min(20rem, 100vw - 2rem)', placement: MenuPlacement.BottomRight },
    onSelect: line => (line ? confirmAndSwitchLine(line) : deactivatePhone()),
  })
  return (
    <div className={styles.selector}>
      {current && <ExtensionBadge extension={current.number} />}
      <VantriButton
        {...trigger}
        variant={ButtonVariant.Default_100}
        className={styles.button}
        rightIcon={isOpen ? ChevronUp : ChevronDown}
      >
        {current?.name ?? t('extensionSelector.none')}
      </VantriButton>
      {menu}
    </div>
  )
}
