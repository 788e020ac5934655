import { type KeySequenceBinding, useKeySequences } from '@/core/keyboard/key-sequences'
import { getShellBridge } from '@/core/platform/platform'

/** Hidden key sequences of the desktop app, for developers and support staff. */
export function useDeveloperKeySequences(): void {
  useKeySequences(SEQUENCES)
}

const SEQUENCES: KeySequenceBinding[] = [
  { keys: chordTwice('KeyP'), callback: () => getShellBridge()?.send('toggle-popup-window') },
  { keys: chordTwice('KeyD'), callback: () => getShellBridge()?.send('open-devtools') },
  {
    keys: [
      'ArrowUp',
      'ArrowUp',
      'ArrowDown',
      'ArrowDown',
      'ArrowLeft',
      'ArrowRight',
      'ArrowLeft',
      'ArrowRight',
      'KeyB',
      'KeyA',
      'Enter',
    ].map(code => ({ code })),
    callback: async () => {
      if (getShellBridge()) (await import('./easter-egg')).printEasterEgg()
    },
  },
]

function chordTwice(code: string): KeySequenceBinding['keys'] {
  const chord = { code, altKey: true, ctrlKey: true, shiftKey: true }
  return [chord, chord]
}
