import { type KeyboardEvent, useState } from 'react'
import type { PbxSummary } from '@/core/service/pbxes'

/** An entry that the keyboard can reach; `id` is that of its element. */
export interface PickerOption {
  id: string
  pbx: PbxSummary
}

interface ActiveOptionOptions {
  /** In the order of the screen. */
  options: PickerOption[]
  initialId?: string | undefined
  onSelect: (pbx: PbxSummary) => void
  /** More entries follow once they are loaded: the last one does not lead back to the first. */
  hasMore?: boolean
  /** There is a text in which Home and End move the caret. */
  hasText?: boolean
}

/** Which option the keyboard has reached. It is remembered by its id, so that a list can grow under it. */
export function useActiveOption({ options, initialId, onSelect, hasMore, hasText }: ActiveOptionOptions) {
  const [activeId, setActiveId] = useState(initialId)
  const [isKeyboardUsed, setIsKeyboardUsed] = useState(false)
  const activeIndex = options.findIndex(option => option.id === activeId)
  const active = options[activeIndex]
  const last = options.length - 1

  const findTarget = (key: string): number | undefined => {
    switch (key) {
      case 'ArrowDown':
        return activeIndex < last ? activeIndex + 1 : hasMore ? last : 0
      case 'ArrowUp':
        return activeIndex > 0 ? activeIndex - 1 : last
      case 'Home':
        return hasText && !active ? undefined : 0
      case 'End':
        return hasText && !active ? undefined : last
    }
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (options.length === 0 || event.nativeEvent.isComposing) return
    if (event.key === 'Enter' && active) {
      event.preventDefault()
      onSelect(active.pbx)
      return
    }
    const target = findTarget(event.key)
    if (target === undefined) return
    event.preventDefault()
    setActiveId(options[target]?.id)
    setIsKeyboardUsed(true)
  }
  return {
    activeId: active?.id,
    activeIndex,
    /** What is drawn as active: nothing until the keyboard is used. */
    highlightedId: isKeyboardUsed ? active?.id : undefined,
    onKeyDown,
    clearActive: () => setActiveId(undefined),
  }
}
