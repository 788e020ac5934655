import { ChevronDown, ChevronRight } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import styles from './folding-section.module.css'

interface FoldingSectionProps {
  title: ReactNode
  /** Stands beside the title, also while the section is folded. */
  note?: ReactNode
  isOpenAtFirst?: boolean
  /** Something in it is to be mended, and must not be searched for: it opens, and stays open. */
  hasFault?: boolean
  /** Something in it has to be filled in. */
  isRequired?: boolean
  /** For whoever remembers it. */
  onToggle?: (isOpen: boolean) => void
  children: ReactNode
}

/** A part of a form that can be folded away. What was typed in it stays. */
export function FoldingSection({
  title,
  note,
  isOpenAtFirst = true,
  hasFault = false,
  isRequired = false,
  onToggle,
  children,
}: FoldingSectionProps) {
  const id = useId()
  const [isOpen, setIsOpen] = useState(isOpenAtFirst)
  if (hasFault && !isOpen) setIsOpen(true)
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
