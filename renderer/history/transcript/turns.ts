// Finds the turns and words that belong to a position in the recording.
import type { TranscriptToken, TranscriptTurn } from '@/core/service/call-transcripts'

const MIN_SILENCE_MS = 15_000

/**
 * Returns the indexes of the turns to highlight at a position. A remark during a longer turn is included for as long
 * as that turn lasts. In a silence, the turn before it is returned, and before the first turn, the first one.
 */
export function findHighlightedTurnIndexesAtPosition(
  turns: readonly TranscriptTurn[],
  position: number,
): number[] {
  const highlightedIndexes: number[] = []
  let lastEndedIndex = 0
  for (const [index, turn] of turns.entries()) {
    const { EndOffsetMillis } = turn
    const enclosingTurn = turns[highlightedIndexes.at(-1) ?? -1]
    if (
      isPositionInTurn(turn, position) ||
      (enclosingTurn && enclosingTurn.EndOffsetMillis > EndOffsetMillis)
    )
      highlightedIndexes.push(index)
    if (EndOffsetMillis < position && EndOffsetMillis > (turns[lastEndedIndex]?.EndOffsetMillis ?? 0))
      lastEndedIndex = index
  }
  return highlightedIndexes.length > 0 || turns.length === 0 ? highlightedIndexes : [lastEndedIndex]
}

/** Returns the indexes of the turns that are spoken at a position. */
export function findTurnIndexesAtPosition(turns: readonly TranscriptTurn[], position: number): number[] {
  return [...turns.keys()].filter(index => {
    const turn = turns[index]
    return turn !== undefined && isPositionInTurn(turn, position)
  })
}

export function isPositionInTurn(
  { BeginOffsetMillis, EndOffsetMillis }: TranscriptTurn,
  position: number,
): boolean {
  return BeginOffsetMillis <= position && position <= EndOffsetMillis
}

export interface Silence {
  from: number
  to: number
}

/** Returns the silence after each turn, or undefined if it is short. It begins when all earlier turns have ended. */
export function findSilenceAfterEachTurn(turns: readonly TranscriptTurn[]): (Silence | undefined)[] {
  let from = 0
  return turns.map(({ EndOffsetMillis }, index) => {
    from = Math.max(from, EndOffsetMillis)
    const to = turns[index + 1]?.BeginOffsetMillis ?? 0
    return to - from > MIN_SILENCE_MS ? { from, to } : undefined
  })
}

/**
 * Returns how many words and punctuation marks of a turn have been spoken when the player reaches a position. A
 * punctuation mark counts with the word before it.
 */
export function countTokensUntilPosition(items: readonly TranscriptToken[], position: number): number {
  const next = items.findIndex(item => isWordToken(item) && (item.BeginOffsetMillis ?? 0) > position)
  return next < 0 ? items.length : next
}

/** Returns whether a token is a word. A space is shown before words, but not before punctuation marks. */
export function isWordToken({ Type }: TranscriptToken): boolean {
  return Type !== 'punctuation'
}
