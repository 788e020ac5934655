import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

const DELAY_MS = 300

/** Tells, after a moment, whether the browser has filled the field in. */
export async function detectAutofill(input: HTMLInputElement | null, delayMs = 600): Promise<boolean> {
  await new Promise(resolve => setTimeout(resolve, delayMs))
  return input?.matches(':autofill') ?? false
}

/**
 * Whether the browser has filled in all these fields. Their values cannot be read before the user does something
 * on the page: `onReadable` is called then.
 */
export function useAutofill(fields: RefObject<HTMLInputElement | null>[], onReadable: () => void): boolean {
  const [isFilled, setIsFilled] = useState(false)
  const detect = useEffectEvent(() =>
    Promise.all(fields.map(field => detectAutofill(field.current, DELAY_MS))),
  )
  useEffect(() => {
    let isShown = true
    detect().then(found => isShown && setIsFilled(found.every(Boolean)))
    return () => {
      isShown = false
    }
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
