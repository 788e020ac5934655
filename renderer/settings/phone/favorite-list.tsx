import { Pencil, Plus, Trash2 } from 'lucide-react'
import { useRef } from 'react'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { TextButton } from '@/ui/button/text-button'
import { BorderedSettingsList } from '@/ui/card/settings-layout'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import styles from './phone-settings.module.css'

interface Favorite {
  id: number
  name: string
  number?: string
}

interface FavoriteListProps {
  /** Links contain this id, as in `/settings/phone#speed-dial`. */
  id: string
  title: string
  favorites: readonly Favorite[]
  /** The maximum number of favorites. */
  limit: number
  addLabel: string
  onAdd: () => void
  removeLabel: string
  onRemove: (id: number) => void
  editLabel?: string
  onEdit?: (id: number) => void
}

export function FavoriteList({
  id,
  title,
  favorites,
  limit,
  addLabel,
  onAdd,
  removeLabel,
  onRemove,
  editLabel,
  onEdit,
}: FavoriteListProps) {
  const heading = useRef<HTMLHeadingElement>(null)
  const add = () => {
    // Adding the last possible favorite unmounts the add button. The dialog then returns the focus to the heading.
    if (favorites.length === limit - 1) heading.current?.focus()
    onAdd()
  }
  return (
    <div ref={watchFavorites} id={id} className={styles.block}>
      <h4 ref={heading} tabIndex={-1} className={styles.subtitle}>
        {title}
      </h4>
      {favorites.length > 0 && (
        <BorderedSettingsList>
          {favorites.map(favorite => (
            <li key={favorite.id}>
              <span className={styles.name}>
                {favorite.name}
                {favorite.number && <span className={styles.number}>{favorite.number}</span>}
              </span>
              {onEdit && (
                <IconButton
                  size="sm"
                  variant={IconButtonVariant.Default_100}
                  actionIcon={Pencil}
                  tooltipText={editLabel}
                  ariaLabel={`${editLabel}: ${favorite.name}`}
                  onClick={() => onEdit(favorite.id)}
                />
              )}
              <IconButton
                size="sm"
                variant={IconButtonVariant.Destructive_000}
                actionIcon={Trash2}
                tooltipText={removeLabel}
                ariaLabel={`${removeLabel}: ${favorite.name}`}
                onClick={() => onRemove(favorite.id)}
              />
            </li>
          ))}
        </BorderedSettingsList>
      )}
      {favorites.length < limit && (
        <TextButton leftIcon={Plus} onLinkClick={add}>
          {addLabel}
        </TextButton>
      )}
    </div>
  )
}

function watchFavorites(block: HTMLDivElement) {
  return moveFocusOnRemoval(block)
}
