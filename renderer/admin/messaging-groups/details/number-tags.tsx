/*
 * Renders the secondary numbers as a row of tags that ends with a button for adding another. The
 * component keeps no list of its own: clicks are passed to the callbacks, and a tag goes away only
 * when the parent passes `numbers` without it. A ref callback on the list hands the element to the
 * shared focus helper.
 */
import { Plus, X } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Tooltip } from '@/ui/button/tooltip'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import type { TextingNumber } from '../group-numbers'
import styles from './group-details.module.css'

/**
 * `isDisabled` blocks the add button as well as every remove button, and `onRemove` receives the
 * id of the number, not its text.
 */
interface NumberTagsProps {
  numbers: readonly TextingNumber[]
  isDisabled: boolean
  onRemove: (id: number) => void
  onAdd: () => void
}

/** Lists the secondary numbers of a group, each with a button that removes it. */
export function SecondaryNumberTags({ numbers, isDisabled, onRemove, onAdd }: NumberTagsProps) {
  const { t } = useTranslation()
  // A generated id keeps the label reference unique even if the component is rendered more than
  // once on a page.
  const labelId = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not of fields
    <div role="group" aria-labelledby={labelId} className={styles.numbers}>
      <span id={labelId}>{t('messaging.detail.associatedSmsLabel')}</span>
      <ul ref={watchTags} className={styles.tags}>
        {numbers.map(({ id, text, name, lacksCampaign }) => (
          <li key={id} className={styles.tag} data-color-palette={lacksCampaign ? 'orange' : 'gray'}>
            <Tooltip content={name} disabled={!name}>
              <span>
                {text} {lacksCampaign && t('messaging.detail.noCampaignId')}
              </span>
            </Tooltip>
            <IconButton
              size="xs"
              variant={IconButtonVariant.Default_100}
              actionIcon={X}
              ariaLabel={`${t('messaging.detail.removeSmsAria')}: ${text}`}
              disabled={isDisabled}
              onClick={() => onRemove(id)}
            />
          </li>
        ))}
        <li>
          <IconButton
            size="sm"
            variant={IconButtonVariant.Default_100}
            actionIcon={Plus}
            tooltipText={t('messaging.detail.addSmsNumberAria')}
            disabled={isDisabled}
            onClick={onAdd}
          />
        </li>
      </ul>
    </div>
  )
}

/**
 * Declared outside the component so that the ref callback stays the same function between renders.
 * React would detach and attach an inline callback again on each render.
 */
function watchTags(tags: HTMLUListElement) {
  return moveFocusOnRemoval(tags)
}
