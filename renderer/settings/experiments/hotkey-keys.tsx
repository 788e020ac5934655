import { Fragment } from 'react'
import { KeyCap } from '../key-cap/key-cap'
import { formatKeyboardKey } from './hotkey'

interface HotkeyKeysProps {
  tone: 'active' | 'change'
  /** In the format of the desktop shell, such as `Shift+Ctrl+K`. */
  keys: string
}

export function HotkeyKeys({ tone, keys }: HotkeyKeysProps) {
  return keys.split('+').map((key, index) => (
    <Fragment key={key}>
      {index > 0 && ' + '}
      <KeyCap tone={tone}>{formatKeyboardKey(key)}</KeyCap>
    </Fragment>
  ))
}
