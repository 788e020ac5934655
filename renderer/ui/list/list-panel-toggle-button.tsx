import { useAtom } from 'jotai'
import { PanelLeftClose, PanelLeftOpen } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { LIST_PANEL_ELEMENT_ID, listPanelStateAtom, useIsListOverlay } from './list-panel'
import styles from './list-panel-toggle-button.module.css'

interface ListPanelToggleButtonProps extends Omit<ComponentProps<typeof IconButton>, 'actionIcon'> {
  /** By default, each click toggles the panel. */
  clickBehavior?: 'always-open' | 'always-close'
}

/** Opens and closes the list panel. Renders nothing unless the page has a list that slides over the details. */
export function ListPanelToggleButton({ hidden, clickBehavior, ...button }: ListPanelToggleButtonProps) {
  const { t } = useTranslation()
  const [{ isOpen, isDisabled, hasListPanel }, setState] = useAtom(listPanelStateAtom)
  const isSliding = useIsListOverlay()
  if (hidden || !isSliding || !hasListPanel) return null

  const opens = clickBehavior ? clickBehavior === 'always-open' : !isOpen
  const label = t(opens || isDisabled ? 'responsivePage.showList' : 'responsivePage.hideList')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the bar only enlarges the click target of its button
    <div
      className={styles.bar}
      data-toggle-list-button
      data-disabled={isDisabled || undefined}
      onClick={() => isDisabled || setState(current => ({ ...current, isOpen: opens }))}
    >
      <IconButton
        variant={IconButtonVariant.Default_000}
        tooltipPlacement="right"
        {...button}
        actionIcon={opens && !isDisabled ? PanelLeftOpen : PanelLeftClose}
        tooltipText={isDisabled ? '' : label}
        ariaLabel={label}
        aria-disabled={isDisabled || undefined}
        aria-expanded={clickBehavior || isDisabled ? undefined : isOpen}
        aria-controls={LIST_PANEL_ELEMENT_ID}
      />
    </div>
  )
}
