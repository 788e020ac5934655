import { useTooltip } from '@/ui/button/use-tooltip'
import { VantriButton, type VantriButtonProps } from '@/ui/button/vantri-button'
import styles from './popup-action-button.module.css'

/** Properties of small buttons that share the width of their row. */
export const POPUP_BUTTON_DEFAULTS: VantriButtonProps = { size: 'sm', className: styles.action }

/**
 * An icon button with a tooltip. A click doesn't focus it: a user who goes on typing, as if the other program still had
 * the keyboard, would press it again with the next space, and resume a call that was just put on hold.
 */
export function PopupActionButton({ name, ...properties }: VantriButtonProps & { name: string }) {
  const { trigger, bubble } = useTooltip(
    { ...POPUP_BUTTON_DEFAULTS, onMouseDown: event => event.preventDefault(), ...properties },
    { content: name, isDescription: false },
  )
  return (
    <>
      <VantriButton {...trigger} aria-label={name} />
      {bubble}
    </>
  )
}
