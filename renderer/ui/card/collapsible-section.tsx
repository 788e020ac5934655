import { ChevronDown, ChevronRight } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import styles from './collapsible-section.module.css'

interface CollapsibleSectionProps {
  title: ReactNode
  /** Shown beside the title, also while the section is collapsed. */
  note?: ReactNode
  isInitiallyOpen?: boolean
  /** Whether the section contains an error. It then opens and cannot be collapsed, so that the user sees the error. */
  hasError?: boolean
  /** Whether the section contains a required field. */
  isRequired?: boolean
  /** Called when the user opens or collapses the section, for example to store that. */
  onToggle?: (isOpen: boolean) => void
  children: ReactNode
}

/** A section of a form that can be collapsed. Its fields stay mounted and keep their values. */
export function CollapsibleSection({
  title,
  note,
  isInitiallyOpen = true,
  hasError = false,
  isRequired = false,
  onToggle,
  children,
}: CollapsibleSectionProps) {
  const id = useId()
  const [isOpen, setIsOpen] = useState(isInitiallyOpen)
  if (hasError && !isOpen) setIsOpen(true)
  const toggle = () => {
    setIsOpen(!isOpen)
    onToggle?.(!isOpen)
  }
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <section className={styles.section} aria-labelledby={`${id}-title`}>
      <header className={styles.header}>
        <h3 className={styles.title}>
          <button type="button" id={`${id}-title`} aria-expanded={isOpen} aria-controls={id} onClick={toggle}>
            <Chevron size={16} aria-hidden />
            {title}
            {isRequired && (
              <span className={styles.required} aria-hidden>
                *
              </span>
            )}
          </button>
        </h3>
        {note && <p className={styles.note}>{note}</p>}
      </header>
      <div id={id} className={styles.content} hidden={!isOpen}>
        {children}
      </div>
    </section>
  )
}
