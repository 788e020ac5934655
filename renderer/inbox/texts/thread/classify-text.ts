// Detects messages that are displayed in a special way.

const EMOJIS = /^(?:[©®\u2000-\u3300]|\ufe0f|[\ud83c-\ud83e][\ud000-\udfff])+$/

/** Returns whether a message consists of emojis, which are then shown large and without a bubble. */
export function isEmojiOnly(body: string): boolean {
  return EMOJIS.test(body.trim())
}

const PRINTABLE = /^[ -~\r\n]*$/
const TEXT_ART = { minLines: 3, maxLineLength: 100, minLineLength: 5, maxDifference: 25 }

/** Detects images made of characters, which need a monospaced font. */
export function looksLikeTextArt(body: string): boolean {
  const lengths = body.split('\n').map(line => line.length)
  const longest = Math.max(...lengths)
  const shortest = Math.min(...lengths)
  return (
    lengths.length >= TEXT_ART.minLines &&
    longest <= TEXT_ART.maxLineLength &&
    shortest >= TEXT_ART.minLineLength &&
    longest - shortest <= TEXT_ART.maxDifference &&
    PRINTABLE.test(body)
  )
}
