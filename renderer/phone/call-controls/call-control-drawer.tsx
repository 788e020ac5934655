import { X } from 'lucide-react'
import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { classNames } from '@/ui/theme/class-names'
import styles from './call-control-drawer.module.css'

/** Marks the close button, which an opened panel focuses only if there is no other control. */
const DRAWER_CLOSE_ATTR = 'data-drawer-close'
const CONTROLS = ':is(button, input, select, textarea):enabled, a[href], [tabindex]:not([tabindex="-1"])'

interface CallControlDrawerProps {
  id: string
  /** Without a title, the panel uses the full height. */
  title?: string | undefined
  /** Identifies the panel in the drawer. The focus moves into the panel whenever this changes. */
  panel: string
  isOpen: boolean
  /** The button that opened the drawer. It gets the focus back when the drawer closes. */
  openerRef: RefObject<HTMLButtonElement | null>
  onCancelClick: () => void
  children: ReactNode
}

/** Slides up above the buttons of a call. Its content stays mounted while it is closed. */
export function CallControlDrawer({
  id,
  title,
  panel,
  isOpen,
  openerRef,
  onCancelClick,
  children,
}: CallControlDrawerProps) {
  const { t } = useTranslation()
  const drawer = useRef<HTMLDivElement>(null)
  const openPanel = isOpen ? panel : undefined
  const lastPanel = useRef(openPanel)
  useEffect(() => {
    if (openPanel === lastPanel.current) return
    lastPanel.current = openPanel
    if (!openPanel) return
    const frame = requestAnimationFrame(() => focusFirstControl(drawer.current))
    return () => cancelAnimationFrame(frame)
  }, [openPanel])
  const close = () => {
    openerRef.current?.focus()
    onCancelClick()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: handles keys that bubble up from the controls inside
    <div
      ref={drawer}
      id={id}
      className={styles.drawer}
      hidden={!isOpen}
      onKeyDown={event => event.key === 'Escape' && !event.defaultPrevented && close()}
    >
      <header className={classNames(styles.header, !title && styles.untitled)}>
        {title && <h2 className={styles.title}>{title}</h2>}
        <IconButton
          actionIcon={X}
          variant={IconButtonVariant.Default_100}
          size="sm"
          tooltipText={t('controlDrawer.ariaLabel')}
          onClick={close}
          {...{ [DRAWER_CLOSE_ATTR]: '' }}
        />
      </header>
      {children}
    </div>
  )
}

function focusFirstControl(drawer: HTMLElement | null): void {
  const controls = [...(drawer?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])]
  const first = controls.find(control => !control.hasAttribute(DRAWER_CLOSE_ATTR)) ?? controls[0]
  first?.focus()
}
