import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

/** Browsers fill in fields shortly after the page has loaded. */
const DELAY_MS = 300

/**
 * Returns whether the browser has filled in all `fields`, but their values can't be read yet. They can once the user
 * clicks or presses a key. `onReadable` is called then.
 */
export function useHasUnreadableAutofill(
  fields: RefObject<HTMLInputElement | null>[],
  onReadable: () => void,
): boolean {
  const [isFilled, setIsFilled] = useState(false)
  const detect = useEffectEvent(() => setIsFilled(fields.every(field => field.current?.matches(':autofill'))))
  useEffect(() => {
    const timer = setTimeout(detect, DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  const notifyReadable = useEffectEvent(onReadable)
  useEffect(() => {
    if (!isFilled) return
    const handleUserInput = () => {
      notifyReadable()
      setIsFilled(false)
    }
    window.addEventListener('mousedown', handleUserInput, true)
    window.addEventListener('keydown', handleUserInput, true)
    return () => {
      window.removeEventListener('mousedown', handleUserInput, true)
      window.removeEventListener('keydown', handleUserInput, true)
    }
  }, [isFilled])
  return isFilled
}
