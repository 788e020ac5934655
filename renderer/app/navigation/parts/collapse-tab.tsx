import { ChevronsLeft, ChevronsRight, Settings } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { classNames } from '@/ui/theme/class-names'
import styles from './collapse-tab.module.css'
import { NavButton } from './nav-button'

interface CollapseTabProps {
  /** The address of the settings. */
  id: string
  isCollapsed: boolean
  isSelected: boolean
  hideExpand?: boolean
  onCollapseClicked: () => void
  onExpandClicked: () => void
  onSettingsClicked: (id: string) => void
}

/** The settings, and the button that folds the navigation up and out. */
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
  // One button in both places: it keeps the focus on its way from one to the other.
  const fold = !(isCollapsed && hideExpand) && (
    <NavButton
      key="fold"
      icon={isCollapsed ? ChevronsRight : ChevronsLeft}
      title={t(isCollapsed ? 'baseSettings.expand' : 'baseSettings.collapse')}
      isCollapsed={isCollapsed}
      onClick={isCollapsed ? onExpandClicked : onCollapseClicked}
    />
  )
  const settings = (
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
      {isCollapsed ? [settings, fold] : [fold, settings]}
    </li>
  )
}
