import { ChevronDown } from 'lucide-react'
import { useEffect, useId, useRef, useState } from 'react'
import type { IconComponent } from '@/ui/icons/icon-component'
import { MenuPlacement, Popup } from '@/ui/menu/popup'
import { NavButton } from './nav-button'
import styles from './navigation-group.module.css'

/** A page in a group of the navigation. */
export interface PageInNavigationGroup {
  id: string
  label: string
  path: string
}

interface NavigationGroupProps {
  title: string
  icon: IconComponent
  isCollapsed: boolean
  isExpanded: boolean
  isAnyChildActive: boolean
  entries: PageInNavigationGroup[]
  activeChildPath: string
  onToggleExpand: () => void
  onChildClick: (path: string) => void
}

/** A group of pages. They open below its title, or in a popup while the navigation is collapsed. */
export function NavigationGroup(group: NavigationGroupProps) {
  return <li>{group.isCollapsed ? <CollapsedGroup {...group} /> : <ExpandedGroup {...group} />}</li>
}

function ExpandedGroup({
  title,
  icon,
  isExpanded,
  isAnyChildActive,
  onToggleExpand,
  ...children
}: NavigationGroupProps) {
  const id = useId()
  const pages = useRef<HTMLDivElement>(null)
  const wasExpanded = useRef(isExpanded)
  // In a low window, the pages may open below the visible part, so they are scrolled into view.
  useEffect(() => {
    if (isExpanded && !wasExpanded.current) pages.current?.scrollIntoView?.({ block: 'nearest' })
    wasExpanded.current = isExpanded
  }, [isExpanded])
  return (
    <>
      <NavButton
        icon={icon}
        title={title}
        isCollapsed={false}
        isSelected={isAnyChildActive}
        className={styles.header}
        aria-expanded={isExpanded}
        aria-controls={id}
        onClick={onToggleExpand}
      >
        <ChevronDown size={16} aria-hidden className={styles.chevron} />
      </NavButton>
      <div ref={pages} id={id} hidden={!isExpanded}>
        {isExpanded && <ChildList {...children} />}
      </div>
    </>
  )
}

function CollapsedGroup({ title, icon, isAnyChildActive, onChildClick, ...children }: NavigationGroupProps) {
  const id = useId()
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => {
    trigger.current?.focus()
    setIsOpen(false)
  }
  return (
    <>
      <NavButton
        ref={trigger}
        icon={icon}
        title={title}
        isCollapsed
        hasTooltip={!isOpen}
        isSelected={isAnyChildActive}
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={() => setIsOpen(!isOpen)}
      />
      {isOpen && (
        <Popup
          anchorRef={trigger}
          placement={MenuPlacement.RightTop}
          width="max-content"
          className={styles.popup ?? ''}
          onClose={reason => (reason === 'escape' ? close() : setIsOpen(false))}
        >
          <div id={id}>
            <p className={styles.title}>{title}</p>
            <ChildList
              {...children}
              takesFocus
              onChildClick={path => {
                close()
                onChildClick(path)
              }}
            />
          </div>
        </Popup>
      )}
    </>
  )
}

interface ChildListProps extends Pick<NavigationGroupProps, 'entries' | 'activeChildPath' | 'onChildClick'> {
  takesFocus?: boolean
}

function ChildList({ entries, activeChildPath, onChildClick, takesFocus = false }: ChildListProps) {
  const list = useRef<HTMLUListElement>(null)
  useEffect(() => {
    if (takesFocus) list.current?.querySelector('button')?.focus()
  }, [takesFocus])
  return (
    <ul ref={list}>
      {entries.map(({ id, label, path }) => (
        <li key={id}>
          <button
            type="button"
            className={styles.child}
            aria-current={path === activeChildPath ? 'page' : undefined}
            onClick={() => onChildClick(path)}
          >
            <span className={styles.label}>{label}</span>
          </button>
        </li>
      ))}
    </ul>
  )
}
