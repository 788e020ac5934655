import type { ReactNode } from 'react'
import { normalizeForSearch } from '@/core/formats/text'
import { getNodeText } from '@/ui/button/node-text'

/** A row of a menu or listbox. */
export interface MenuRowDefinition {
  /** Identifies the row, even after rows were added or filtered. */
  key: string
  content: ReactNode
  /** The text that typing and searching match. By default, it is the text of the content. */
  text?: string | undefined
  isDisabled?: boolean | undefined
  isSelected?: boolean | undefined
  /** The row is in use, such as the current PBX. This doesn't depend on `isSelected`. */
  isCurrent?: boolean | undefined
  /** The heading above this row and the adjacent rows of the same section. */
  section?: string | undefined
}

export function getMenuRowText(row: MenuRowDefinition): string {
  return row.text ?? getNodeText(row.content)
}

/** Returns whether one of the texts contains the search, ignoring case and accents. */
export function someTextMatchesSearch(search: string, ...texts: (string | null | undefined)[]): boolean {
  const normalizedSearch = normalizeForSearch(search.trim())
  return texts.some(text => text != null && normalizeForSearch(text).includes(normalizedSearch))
}
