import { useEffect } from 'react'

const MODIFIERS = ['altKey', 'ctrlKey', 'metaKey', 'shiftKey'] as const

const MODIFIER_KEY = /^(Alt|Control|Meta|OS|Shift)(Left|Right)$/

/** A key by its position on the keyboard, such as `KeyP`, with exactly the given modifiers. */
type KeyStep = { code: string } & { [Modifier in (typeof MODIFIERS)[number]]?: boolean }

export interface KeySequenceBinding {
  keys: readonly KeyStep[]
  callback: () => void
}

/** Calls the callback of a sequence after its keys were pressed in order, outside of form fields. */
export function useKeySequences(sequences: readonly KeySequenceBinding[], isDebugging = false): void {
  useEffect(() => {
    const listener = createSequenceListener(sequences, isDebugging)
    document.addEventListener('keydown', listener)
    return () => document.removeEventListener('keydown', listener)
  }, [sequences, isDebugging])
}

function createSequenceListener(sequences: readonly KeySequenceBinding[], isDebugging: boolean) {
  const progress = sequences.map(() => 0)
  const logProgress = (...details: unknown[]) => {
    if (isDebugging) console.log('[useKeySequences]', ...details)
  }

  return (event: KeyboardEvent) => {
    // Modifier keys have their own events, which don't interrupt a sequence.
    if (MODIFIER_KEY.test(event.code)) return
    if (isFormField(event.target)) return logProgress('ignored in a form field:', event.code)
    sequences.forEach(({ keys, callback }, index) => {
      const step = progress[index] ?? 0
      const expected = keys[step]
      if (!expected) return
      if (!matches(event, expected)) {
        // A wrong key restarts the sequence. If it is the first key of the sequence, it counts as such.
        progress[index] = step > 0 && keys[0] && matches(event, keys[0]) ? 1 : 0
        if (step > 0) logProgress(`sequence ${index} starts again at`, progress[index])
        return
      }
      if (expected.altKey || expected.ctrlKey || expected.metaKey) event.preventDefault()
      progress[index] = (step + 1) % keys.length
      logProgress(`sequence ${index} stands at ${step + 1} of ${keys.length}`)
      if (progress[index] === 0) runCallback(callback, index)
    })
  }
}

function runCallback(callback: () => void, index: number): void {
  try {
    callback()
  } catch (error) {
    console.error(`Error in callback for sequence index ${index}`, error)
  }
}

function matches(event: KeyboardEvent, step: KeyStep): boolean {
  return event.code === step.code && MODIFIERS.every(name => event[name] === (step[name] ?? false))
}

function isFormField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea, select')
}
