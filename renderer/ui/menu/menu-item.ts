import type { ReactNode } from 'react'
import type { MenuPlacement } from './popup'

export interface MenuItem<Value = unknown> {
  value: Value
  /** A plain text becomes the primary text of a `MenuListItem`. */
  content: ReactNode
  /** Stays in the list, so that the others keep their index, but is not shown. */
  hide?: boolean
  clickDisabled?: boolean
  /** Called after the menu's own. */
  onSelect?: (value: Value, index: number) => void
  /** What a button shows while this is the chosen item. */
  buttonLabel?: ReactNode
  /** What typing and searching find it by, where its content does not tell. */
  searchLabel?: string
}

export interface MenuOptions {
  /** That of the anchor unless given. */
  width?: string | number
  placement?: MenuPlacement
  maxHeight?: string | number
}
