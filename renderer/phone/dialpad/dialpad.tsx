import { type ReactNode, useEffect, useRef, useState } from 'react'
import { DTMF_KEYS, isDtmfKey } from '@/core/formats/dtmf-keys'
import { useKeyPress } from '@/core/keyboard/key-press'
import { classNames } from '@/ui/theme/class-names'
import styles from './dialpad.module.css'
import { playDtmfTone } from './dtmf-tones'
import {
  hasModifierKey,
  isKeypadAllowedBehindDialog,
  isKeypadBlockedTarget,
  KEYPAD_INPUT_ATTRIBUTE,
  markKeypadHandled,
} from './keypad-rules'

const LETTERS: Record<string, string> = {
  2: 'ABC',
  3: 'DEF',
  4: 'GHI',
  5: 'JKL',
  6: 'MNO',
  7: 'PQRS',
  8: 'TUV',
  9: 'WXYZ',
  0: '+',
}

const PRESSED_MS = 100

interface DialpadProps {
  onButtonClick: (key: string) => void
  /** Without a size, the keypad grows with the window. */
  size?: 'sm' | 'md' | 'lg'
  /** `leftButton`, `centerButton` and `rightButton` form a row below the keys. */
  leftButton?: ReactNode
  centerButton?: ReactNode
  rightButton?: ReactNode
  muteDTMF?: boolean
  /** Whether the keys send digits to the remote party. They work behind the incoming call dialog then. */
  isInCall?: boolean
  className?: string | undefined
}

/** A telephone keypad. While it is completely visible, the keys of the computer's keyboard press it too. */
export function Dialpad({
  onButtonClick,
  size,
  leftButton,
  centerButton,
  rightButton,
  muteDTMF = false,
  isInCall = false,
  className,
}: DialpadProps) {
  const keypad = useRef<HTMLDivElement>(null)
  const { pressedKey, showPress } = usePressedKey()
  const showFeedback = (key: string) => {
    showPress(key)
    if (!muteDTMF) playDtmfTone(key)
  }
  const press = (key: string) => {
    showFeedback(key)
    onButtonClick(key)
  }
  useKeyPress({
    filter: event =>
      isDtmfKey(event.key) &&
      // Unlike a text field, a phone menu gets one digit from a key that is held down.
      !(isInCall && event.repeat) &&
      !event.defaultPrevented &&
      !hasModifierKey(event) &&
      keypad.current !== null &&
      isInFullView(keypad.current, isInCall) &&
      !isKeypadBlockedTarget(event.target, keypad.current, isInCall),
    onPress: event => {
      // The field inserts the digit itself, at the caret.
      const isTyped = event.target instanceof Element && event.target.hasAttribute(KEYPAD_INPUT_ATTRIBUTE)
      if (isTyped && event.key !== '#') {
        showFeedback(event.key)
        return
      }
      event.preventDefault()
      markKeypadHandled(event)
      press(event.key)
    },
  })
  return (
    <div ref={keypad} className={classNames(styles.pad, size ? styles[size] : styles.growing, className)}>
      {DTMF_KEYS.map(key => (
        <button
          key={key}
          type="button"
          className={styles.key}
          data-pressed={key === pressedKey || undefined}
          onClick={() => press(key)}
        >
          <span className={styles.digit}>{key}</span>
          <span className={styles.letters} aria-hidden>
            {LETTERS[key]}
          </span>
        </button>
      ))}
      {(leftButton || centerButton || rightButton) &&
        [leftButton, centerButton, rightButton].map((button, column) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a slot is identified by its place in the row
          <div key={column} className={styles.slot}>
            {button}
          </div>
        ))}
    </div>
  )
}

/** Returns the key to show as pressed for a moment after a click or a key press. */
function usePressedKey() {
  const [pressedKey, setPressedKey] = useState<string>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const showPress = (key: string) => {
    clearTimeout(timer.current)
    setPressedKey(key)
    timer.current = setTimeout(() => setPressedKey(undefined), PRESSED_MS)
  }
  return { pressedKey, showPress }
}

const OPEN_DIALOG = ':is([role="dialog"], [role="alertdialog"])[data-state="open"]'

/** Returns whether the whole keypad is in the window, and no open dialog needs the keyboard. */
function isInFullView(keypad: Element, isInCall: boolean): boolean {
  const { top, left, bottom, right } = keypad.getBoundingClientRect()
  const isInWindow = top >= 0 && left >= 0 && bottom <= window.innerHeight && right <= window.innerWidth
  const dialogs = [...document.querySelectorAll(OPEN_DIALOG)].filter(
    dialog => !(isInCall && isKeypadAllowedBehindDialog(dialog)),
  )
  return isInWindow && (dialogs.length === 0 || dialogs.some(dialog => dialog.contains(keypad)))
}
