import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

/** Browsers fill fields in a moment after the page is there. */
const DELAY_MS = 300

/**
 * Whether the browser has filled in all these fields. Their values cannot be read before the user does something
 * on the page: `onReadable` is called then.
 */
export function useAutofill(fields: RefObject<HTMLInputElement | null>[], onReadable: () => void): boolean {
  const [isFilled, setIsFilled] = useState(false)
  const detect = useEffectEvent(() => setIsFilled(fields.every(field => field.current?.matches(':autofill'))))
  useEffect(() => {
    const timer = setTimeout(detect, DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  const read = useEffectEvent(onReadable)
  useEffect(() => {
    if (!isFilled) return
    const end = () => {
      read()
      setIsFilled(false)
    }
    window.addEventListener('mousedown', end, true)
    window.addEventListener('keydown', end, true)
    return () => {
      window.removeEventListener('mousedown', end, true)
      window.removeEventListener('keydown', end, true)
    }
  }, [isFilled])
  return isFilled
}
