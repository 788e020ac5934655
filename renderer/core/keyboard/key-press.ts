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
  const [pressedKey, setPressedKey] = useState<KeyboardEvent | null>(null)
  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!onPress) setPressedKey(event)
    else if (!filter || filter(event)) onPress(event)
  })
  useEffect(() => {
    const handlePress = (event: KeyboardEvent) => handleKeyDown(event)
    const handleRelease = () => setPressedKey(null)
    window.addEventListener('keydown', handlePress)
    window.addEventListener('keyup', handleRelease)
    return () => {
      window.removeEventListener('keydown', handlePress)
      window.removeEventListener('keyup', handleRelease)
    }
  }, [])
  return pressedKey
}

/** Returns whether the event is for the key of a letter, including keyboards with another script such as Korean. */
export function isKeyForLetter({ key, code }: KeyboardEvent, letter: string): boolean {
  const isLatin = /^[ -~]$/.test(key)
  return isLatin ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`
}
