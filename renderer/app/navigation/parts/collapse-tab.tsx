import { ChevronsLeft, ChevronsRight, Settings } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { classNames } from '@/ui/theme/class-names'
import styles from './collapse-tab.module.css'
import { NavButton } from './nav-button'

interface CollapseTabProps {
  /** The route of the settings page, which is passed to `onSettingsClicked`. */
  id: string
  isCollapsed: boolean
  isSelected: boolean
  hideExpand?: boolean
  onCollapseClicked: () => void
  onExpandClicked: () => void
  onSettingsClicked: (id: string) => void
}

/** Buttons for the settings and for collapsing or expanding the navigation. */
export function CollapseTab({
  id,
  isCollapsed,
  isSelected,
  hideExpand = false,
  onCollapseClicked,
  onExpandClicked,
  onSettingsClicked,
}: CollapseTabProps) {
  const { t } = useTranslation()
  // React moves the button by its key instead of creating another, so it keeps the focus.
  const collapseButton = !(isCollapsed && hideExpand) && (
    <NavButton
      key="fold"
      icon={isCollapsed ? ChevronsRight : ChevronsLeft}
      title={t(isCollapsed ? 'baseSettings.expand' : 'baseSettings.collapse')}
      isCollapsed={isCollapsed}
      onClick={isCollapsed ? onExpandClicked : onCollapseClicked}
    />
  )
  const settingsButton = (
    <NavButton
      key="settings"
      icon={Settings}
      title={t('nav.settings')}
      isCollapsed
      isSelected={isSelected}
      aria-current={isSelected ? 'page' : undefined}
      onClick={() => onSettingsClicked(id)}
    />
  )
  return (
    <li className={classNames(styles.row, isCollapsed && styles.collapsed)}>
      {isCollapsed ? [settingsButton, collapseButton] : [collapseButton, settingsButton]}
    </li>
  )
}
