import { Fragment } from 'react'
import { KeyCap } from '../key-cap/key-cap'
import { formatKey } from './hotkey'

interface HotkeyCapsProps {
  tone: 'active' | 'change'
  /** In the format of the desktop shell. */
  keys: string
}

export function HotkeyCaps({ tone, keys }: HotkeyCapsProps) {
  return keys.split('+').map((key, index) => (
    <Fragment key={key}>
      {index > 0 && ' + '}
      <KeyCap tone={tone}>{formatKey(key)}</KeyCap>
    </Fragment>
  ))
}
