import { type ReactNode, useEffect, useRef, useState } from 'react'
import { DTMF_KEYS, isDtmfKey } from '@/core/formats/dtmf-keys'
import { useKeyPress } from '@/core/page/key-press'
import { classNames } from '@/ui/theme/class-names'
import styles from './dialpad.module.css'
import { playDtmfTone } from './dtmf-tones'
import {
  hasModifierKey,
  isKeypadBlockedTarget,
  KEYPAD_INPUT_ATTRIBUTE,
  leavesDigits,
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
  /** Without it, the keypad grows with the window. */
  size?: 'sm' | 'md' | 'lg'
  /** These stand in a row below the keys. */
  leftButton?: ReactNode
  centerButton?: ReactNode
  rightButton?: ReactNode
  muteDTMF?: boolean
  /** Its keys are for somebody on the line, also while the user is asked about the next call. */
  isInCall?: boolean
  className?: string | undefined
}

/** The keys of a telephone. While all of them can be seen, those of the computer's keyboard press them too. */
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
  const pad = useRef<HTMLDivElement>(null)
  const { pressedKey, showPress } = usePressedKey()
  const sound = (key: string) => {
    showPress(key)
    if (!muteDTMF) playDtmfTone(key)
  }
  const press = (key: string) => {
    sound(key)
    onButtonClick(key)
  }
  useKeyPress({
    filter: event =>
      isDtmfKey(event.key) &&
      !event.defaultPrevented &&
      !hasModifierKey(event) &&
      pad.current !== null &&
      isInFullView(pad.current, isInCall) &&
      !isKeypadBlockedTarget(event.target, pad.current, isInCall),
    onPress: event => {
      // The field writes the digit itself, where the caret stands.
      const isTyped = event.target instanceof Element && event.target.hasAttribute(KEYPAD_INPUT_ATTRIBUTE)
      if (isTyped && event.key !== '#') {
        sound(event.key)
        return
      }
      event.preventDefault()
      markKeypadHandled(event)
      press(event.key)
    },
  })
  return (
    <div ref={pad} className={classNames(styles.pad, size ? styles[size] : styles.growing, className)}>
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
          // biome-ignore lint/suspicious/noArrayIndexKey: the place in the row is what it is
          <div key={column} className={styles.slot}>
            {button}
          </div>
        ))}
    </div>
  )
}

/** Looks pressed for a moment, whichever way it was. */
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

/** Neither scrolled away nor behind a dialog that may want the keys. */
function isInFullView(pad: Element, isInCall: boolean): boolean {
  const { top, left, bottom, right } = pad.getBoundingClientRect()
  const isInWindow = top >= 0 && left >= 0 && bottom <= window.innerHeight && right <= window.innerWidth
  const dialogs = [...document.querySelectorAll(OPEN_DIALOG)].filter(
    dialog => !(isInCall && leavesDigits(dialog)),
  )
  return isInWindow && (dialogs.length === 0 || dialogs.some(dialog => dialog.contains(pad)))
}
