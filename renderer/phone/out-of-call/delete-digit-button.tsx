/*
 * Deletes a digit on each click and keeps deleting while the pointer is held down. The pointer
 * events only set a flag, and an effect turns that flag into a chain of timers. Keyboard use goes
 * through the click.
 */
import { Delete } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import styles from './delete-digit-button.module.css'

const HOLD_MS = 250
const REPEAT_MS = 150

/** Deletes one digit per click, or one after the other while it is held. */
export function DeleteDigitButton({ onDelete }: { onDelete: () => void }) {
  const { t } = useTranslation()
  const [isPointerDown, setIsPointerDown] = useState(false)
  // Calls the latest `onDelete` without restarting the timers when the parent passes a new
  // function.
  const deleteDigit = useEffectEvent(onDelete)
  useEffect(() => {
    if (!isPointerDown) return
    // The first deletion comes after 250 + 150 = 400 ms, the next at 550 and 700 ms.
    let timer = setTimeout(function repeat() {
      deleteDigit()
      // Stored in the same variable, so the cleanup cancels the newest timer.
      timer = setTimeout(repeat, REPEAT_MS)
    }, HOLD_MS + REPEAT_MS)
    return () => clearTimeout(timer)
  }, [isPointerDown])
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={t('aria.backspace')}
      onPointerDown={() => setIsPointerDown(true)}
      onPointerUp={() => setIsPointerDown(false)}
      onPointerLeave={() => setIsPointerDown(false)}
      onPointerCancel={() => setIsPointerDown(false)}
      onClick={onDelete}
    >
      <Delete size={32} aria-hidden />
    </button>
  )
}
