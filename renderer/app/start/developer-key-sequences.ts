import { type KeySequence, useKeySequences } from '@/core/keyboard/key-sequences'
import { getBridge } from '@/core/platform/platform'

/** Hidden key sequences of the desktop app, for developers and support staff. */
export function useDeveloperKeySequences(): void {
  useKeySequences(SEQUENCES)
}

const SEQUENCES: KeySequence[] = [
  { keys: chordTwice('KeyP'), callback: () => getBridge()?.send('toggle-popup-window') },
  { keys: chordTwice('KeyD'), callback: () => getBridge()?.send('open-devtools') },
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
      if (getBridge()) (await import('./easter-egg')).printEasterEgg()
    },
  },
]

function chordTwice(code: string): KeySequence['keys'] {
  const chord = { code, altKey: true, ctrlKey: true, shiftKey: true }
  return [chord, chord]
}
