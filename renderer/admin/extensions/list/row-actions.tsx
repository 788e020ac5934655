import { EllipsisVertical } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { deployment } from '@/core/platform/deployment'
import { isInactiveExtension } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import type { UserRoles } from '@/core/service/users'
import { hasRole, isStaffOrSuperuser } from '@/core/session/roles'
import { IconButtonVariant } from '@/ui/button/icon-button'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { type ExtensionListViewId, getExtensionFormPath } from '../extension-kinds'
import { canDelete, canEdit } from './extension-rights'

/** The action that was selected in the menu of a row, and a control in that row. */
export interface ExtensionMenuSelection {
  kind: 'delete' | 'activity'
  extension: Extension
  control: HTMLElement | null
}

interface RowActionsProps {
  extension: Extension
  view: ExtensionListViewId
  roles: UserRoles | undefined
  onAction: (action: ExtensionMenuSelection) => void
}

/** The menu with the actions for one extension. */
export function ExtensionRowMenu({ extension, view, roles, onAction }: RowActionsProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const menuRef = useRef<HTMLSpanElement>(null)
  const selectAction = (kind: ExtensionMenuSelection['kind']) => () =>
    onAction({ kind, extension, control: menuRef.current })
  const isLine = view === 'lines'
  const metricsUrl = isLine && getMetricsAddress(deployment.links.callMetrics, extension.uuid)
  const items: MenuItemDefinition<string>[] = []
  if (canEdit(roles, extension)) {
    items.push({
      value: 'edit',
      content: t('extensions.row.edit'),
      onSelect: () => navigate(getExtensionFormPath(extension.type, extension.id)),
    })
  }
  if (metricsUrl) {
    items.push({
      value: 'metrics',
      content: t('extensions.row.viewCallMetrics'),
      onSelect: () => window.open(metricsUrl, '_blank', 'noopener'),
    })
  }
  if (isLine && hasRole(roles, 'admin') && isStaffOrSuperuser(roles)) {
    items.push({
      value: 'activity',
      content: t(`extensions.row.${isInactiveExtension(extension) ? 'activate' : 'deactivate'}`),
      onSelect: selectAction('activity'),
    })
  }
  if (canDelete(roles, extension)) {
    items.push({
      value: 'delete',
      content: <MenuListItem isDestructive primaryText={t('extensions.row.delete')} />,
      onSelect: selectAction('delete'),
    })
  }
  if (items.length === 0) return null
  return (
    <span ref={menuRef}>
      <IconMenuButton
        icon={EllipsisVertical}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('extensions.columns.actions')}
        recordName={extension.name}
        items={items}
      />
    </span>
  )
}

/** Returns the address of the call metrics of a line, or an empty string if the deployment has none. */
function getMetricsAddress(dashboard: string, uuid: string): string {
  if (!dashboard || !uuid) return ''
  return `${dashboard.replace(/\/$/, '')}?var-extension_uuid=${encodeURIComponent(uuid)}`
}
