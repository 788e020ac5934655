import { useEffect, useEffectEvent, useState } from 'react'

interface KeyPressOptions {
  filter?: (event: KeyboardEvent) => boolean
  onPress?: (event: KeyboardEvent) => void
}

/**
 * Subscribes to key presses in the whole window. Without `onPress`, it returns the event of the pressed key, or null.
 * With `onPress`, the component doesn't render again after each key press.
 */
export function useKeyPress({ filter, onPress }: KeyPressOptions = {}): KeyboardEvent | null {
  const [heldKey, setHeldKey] = useState<KeyboardEvent | null>(null)
  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!onPress) setHeldKey(event)
    else if (!filter || filter(event)) onPress(event)
  })
  useEffect(() => {
    const press = (event: KeyboardEvent) => handleKeyDown(event)
    const release = () => setHeldKey(null)
    window.addEventListener('keydown', press)
    window.addEventListener('keyup', release)
    return () => {
      window.removeEventListener('keydown', press)
      window.removeEventListener('keyup', release)
    }
  }, [])
  return heldKey
}

/** Returns whether the event is for the key of a letter, including keyboards with another script such as Korean. */
export function isKeyForLetter({ key, code }: KeyboardEvent, letter: string): boolean {
  const isLatin = /^[ -~]$/.test(key)
  return isLatin ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`
}
