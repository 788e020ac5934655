import { type ReactNode, useEffect, useRef } from 'react'
import { ARROW_KEY_STEPS, moveFocusByArrowKey } from './arrow-keys'

interface ToolbarProps {
  /** The id of the element that names the toolbar. */
  labelledBy: string
  className?: string | undefined
  children: ReactNode
}

/** A row of buttons that is a single tab stop. The arrow keys move between its buttons. */
export function Toolbar({ labelledBy, className, children }: ToolbarProps) {
  const toolbar = useRef<HTMLDivElement>(null)
  useEffect(() => (toolbar.current ? manageTabStop(toolbar.current) : undefined), [])
  return (
    <div
      ref={toolbar}
      role="toolbar"
      aria-labelledby={labelledBy}
      className={className}
      onKeyDown={event => moveFocusByArrowKey(event, ARROW_KEY_STEPS.horizontal)}
    >
      {children}
    </div>
  )
}

/** Makes the last focused button the only tab stop, or the first button if none has had the focus. */
function manageTabStop(toolbar: HTMLElement): () => void {
  let tabStop: Element | null = null
  const update = () => {
    const buttons = [...toolbar.querySelectorAll('button')]
    if (!buttons.some(button => button === tabStop)) tabStop = buttons[0] ?? null
    for (const button of buttons) button.tabIndex = button === tabStop ? 0 : -1
  }
  const handleFocus = ({ target }: FocusEvent) => {
    tabStop = target instanceof Element ? target : null
    update()
  }
  update()
  // Buttons can be added without a render of the toolbar, for example once the blocked numbers have loaded.
  const observer = new MutationObserver(update)
  observer.observe(toolbar, { childList: true, subtree: true })
  toolbar.addEventListener('focusin', handleFocus)
  return () => {
    observer.disconnect()
    toolbar.removeEventListener('focusin', handleFocus)
  }
}
