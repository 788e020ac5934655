import type { KeyboardEvent } from 'react'

/** The `keyCode` of all keys that an input method has handled. */
const INPUT_METHOD_KEY_CODE = 229

/** Returns whether Enter was pressed, other than to complete a word or syllable of an input method such as Korean. */
export function isEnterPress({ key, keyCode, nativeEvent }: KeyboardEvent): boolean {
  // Safari has already ended the composition at this event.
  return key === 'Enter' && !nativeEvent.isComposing && keyCode !== INPUT_METHOD_KEY_CODE
}
