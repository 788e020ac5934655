import { Check } from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { PbxSummary } from '@/core/service/pbxes'
import styles from './picker.module.css'

interface PbxOptionProps {
  id: string
  pbx: PbxSummary
  isCurrent: boolean
  isHighlighted: boolean
  onSelect: (pbx: PbxSummary) => void
  /** Comes into view by itself when the keyboard reaches it; rows of a virtual list leave that to the list. */
  isSelfRevealing?: boolean
  /** Where it stands among entries of which only some are drawn. */
  position?: { index: number; total: number }
}

export function PbxOption({
  id,
  pbx,
  isCurrent,
  isHighlighted,
  onSelect,
  isSelfRevealing,
  position,
}: PbxOptionProps) {
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (isHighlighted && isSelfRevealing) element.current?.scrollIntoView({ block: 'nearest' })
  }, [isHighlighted, isSelfRevealing])
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keys are handled by the field that keeps the focus
    <div
      ref={element}
      id={id}
      className={styles.option}
      role="option"
      tabIndex={-1}
      aria-posinset={position && position.index + 1}
      aria-setsize={position?.total}
      aria-selected={isCurrent}
      aria-current={isCurrent}
      data-highlighted={isHighlighted || undefined}
      onMouseDown={event => event.preventDefault()}
      onClick={() => onSelect(pbx)}
    >
      <span className={styles.name}>{pbx.name}</span>
      {isCurrent && <Check size={16} aria-hidden />}
    </div>
  )
}
