import { Fragment } from 'react'
import { KeyCap } from '../key-cap/key-cap'
import { nameKey } from './hotkey'

interface HotkeyCapsProps {
  tone: 'active' | 'change'
  /** As the shell takes them. */
  keys: string
}

export function HotkeyCaps({ tone, keys }: HotkeyCapsProps) {
  return keys.split('+').map((key, index) => (
    <Fragment key={key}>
      {index > 0 && ' + '}
      <KeyCap tone={tone}>{nameKey(key)}</KeyCap>
    </Fragment>
  ))
}
