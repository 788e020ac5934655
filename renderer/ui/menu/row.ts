import type { ReactNode } from 'react'
import { foldText } from '@/core/formats/text'
import { getNodeText } from '../button/node-text'

/** An entry of a menu or of a list to choose from. */
export interface Row {
  /** Tells it from the others, also once the list has grown or been filtered. */
  key: string
  content: ReactNode
  /** What typing and searching find it by; the words of its content unless given. */
  text?: string | undefined
  isDisabled?: boolean | undefined
  isSelected?: boolean | undefined
  /** It is the one in use, and not only chosen here. */
  isCurrent?: boolean | undefined
  /** The heading that it stands under, with its neighbours of the same section. */
  section?: string | undefined
}

export function getRowText(row: Row): string {
  return row.text ?? getNodeText(row.content)
}

/** Whether one of the texts contains what was typed, in either case and with or without accents. */
export function matchesSearch(search: string, ...texts: (string | null | undefined)[]): boolean {
  const wanted = foldText(search.trim())
  return texts.some(text => text != null && foldText(text).includes(wanted))
}
