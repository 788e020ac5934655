/*
 * Renders the menu with the actions for one clip and forwards the selected one to the parent. The
 * clip's name is part of the accessible label, which tells the menus of several rows apart.
 */
import { EllipsisVertical } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'

interface ClipMenuProps {
  name: string
  onEdit: () => void
  /** Called with the button that opened the menu, where the focus returns after the dialog. */
  onDelete: (button: HTMLElement | null) => void
}

export function SoundClipMenu({ name, onEdit, onDelete }: ClipMenuProps) {
  const { t } = useTranslation()
  // Refers to the wrapper, in which `onSelect` looks up the first button. Another button placed
  // before the menu button would receive the focus instead.
  const menuRef = useRef<HTMLSpanElement>(null)
  return (
    <span ref={menuRef}>
      <IconMenuButton
        icon={EllipsisVertical}
        variant={IconButtonVariant.Default_100}
        size="sm"
        ariaLabel={`${t('soundClips.list.columnActions')}: ${name}`}
        items={[
          { value: 'edit', content: t('soundClips.list.edit') },
          { value: 'delete', content: t('soundClips.list.delete') },
        ]}
        onSelect={value =>
          value === 'edit' ? onEdit() : onDelete(menuRef.current?.querySelector('button') ?? null)
        }
      />
    </span>
  )
}
