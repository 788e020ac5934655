// Detects messages that are displayed in a special way.

const EMOJIS = /^(?:[©®\u2000-\u3300]|\ufe0f|[\ud83c-\ud83e][\ud000-\udfff])+$/

/** Such a message is shown large and without a bubble. */
export function isEmojiOnly(body: string): boolean {
  return EMOJIS.test(body.trim())
}

const PRINTABLE = /^[ -~\r\n]*$/
const ART = { leastLines: 3, longest: 100, shortest: 5, mostDifference: 25 }

/** Detects pictures made of characters, which need a monospaced font. */
export function looksLikeTextArt(body: string): boolean {
  const lengths = body.split('\n').map(line => line.length)
  const longest = Math.max(...lengths)
  const shortest = Math.min(...lengths)
  return (
    lengths.length >= ART.leastLines &&
    longest <= ART.longest &&
    shortest >= ART.shortest &&
    longest - shortest <= ART.mostDifference &&
    PRINTABLE.test(body)
  )
}
