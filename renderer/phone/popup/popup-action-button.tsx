import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { useTooltip } from '@/ui/button/use-tooltip'
import { VantriButton, type VantriButtonProps } from '@/ui/button/vantri-button'
import styles from './popup-action-button.module.css'

/** Properties of small buttons that share the width of their row. */
export const POPUP_BUTTON_DEFAULTS: VantriButtonProps = {
  size: 'sm',
  className: styles.action,
  ...UNDONE_BY_SECOND_CLICK,
}

/** An icon button with a tooltip. */
export function PopupActionButton({ name, ...properties }: VantriButtonProps & { name: string }) {
  const { trigger, bubble } = useTooltip(
    { ...POPUP_BUTTON_DEFAULTS, ...properties },
    { content: name, isDescription: false },
  )
  return (
    <>
      <VantriButton {...trigger} aria-label={name} />
      {bubble}
    </>
  )
}
