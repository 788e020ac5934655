import { EllipsisVertical } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { Device } from '@/core/service/devices'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import type { DeviceToDelete } from './delete-device-dialog'

interface DeviceMenuProps {
  device: Device
  isStaff: boolean
  onClone: (device: Device) => void
  onDelete: (device: DeviceToDelete) => void
}

export function DeviceMenu({ device, isStaff, onClone, onDelete }: DeviceMenuProps) {
  const { t } = useTranslation()
  const menuRef = useRef<HTMLSpanElement>(null)
  const { id, station_label: name } = device
  // The row is removed before the response arrives, so the next element to focus is found now.
  const remove = () => onDelete({ id, name, nextFocusTarget: findFocusAfterRowRemoval(menuRef.current) })
  return (
    <span ref={menuRef}>
      <IconMenuButton
        icon={EllipsisVertical}
        size="sm"
        variant={IconButtonVariant.Default_100}
        tooltipText={t('devices.row.rowActions')}
        ariaLabel={`${t('devices.row.rowActions')}: ${name}`}
        selectedIndex={0}
        items={[
          { value: 'clone', content: t('devices.row.cloneAction') },
          {
            value: 'delete',
            content: <MenuListItem isDestructive primaryText={t('devices.row.deleteAction')} />,
            hide: !isStaff,
          },
        ]}
        onSelect={action => (action === 'delete' ? remove() : onClone(device))}
      />
    </span>
  )
}
