import { useEffect, useEffectEvent, useState } from 'react'

interface KeyPressOptions {
  filter?: (event: KeyboardEvent) => boolean
  onPress?: (event: KeyboardEvent) => void
}

/**
 * Listens to the keys of the whole window. Without `onPress` it gives the key that is held down, else null;
 * with it, the component is not drawn again at every key.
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

/** Whether this is the key of the letter, which is also written on keyboards of other scripts such as Korean. */
export function isLetterKey({ key, code }: KeyboardEvent, letter: string): boolean {
  const isLatin = /^[ -~]$/.test(key)
  return isLatin ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`
}
