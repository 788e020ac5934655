// Menu items for the user's own lines.
import type { Extension } from '@/core/service/extensions'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import styles from './line-select-menu.module.css'

export function getLineSelectMenuItems(lines: readonly Extension[]) {
  return lines.map(line => ({
    value: line,
    content: (
      <MenuListItem primaryText={line.name} rightContent={<ExtensionBadge extension={line.number} />} />
    ),
  }))
}

export function LineSelectMenuHeader({ title, pbxName }: { title: string; pbxName?: string | undefined }) {
  return (
    <div className={styles.header}>
      <strong>{title}</strong>
      {pbxName && <span className={styles.pbx}>{pbxName}</span>}
    </div>
  )
}
