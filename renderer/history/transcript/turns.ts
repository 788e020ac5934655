// Who speaks when: the rules of reading along.
import type { TranscriptItem, TranscriptTurn } from '@/core/service/call-transcripts'

const SHORTEST_SILENCE_MS = 15_000

/**
 * The turns that are spoken at this moment, by their place. A remark within a longer turn counts for as long as that
 * one lasts. In a silence it is still the turn before; before the first one it is the first.
 */
export function findSpokenTurns(turns: readonly TranscriptTurn[], position: number): number[] {
  const spoken: number[] = []
  let latest = 0
  for (const [place, turn] of turns.entries()) {
    const { EndOffsetMillis } = turn
    const around = turns[spoken.at(-1) ?? -1]
    if (isWithin(turn, position) || (around && around.EndOffsetMillis > EndOffsetMillis)) spoken.push(place)
    if (EndOffsetMillis < position && EndOffsetMillis > (turns[latest]?.EndOffsetMillis ?? 0)) latest = place
  }
  return spoken.length > 0 || turns.length === 0 ? spoken : [latest]
}

/** The turns in the midst of which this moment lies. */
export function findTurnsAt(turns: readonly TranscriptTurn[], position: number): number[] {
  return [...turns.keys()].filter(place => {
    const turn = turns[place]
    return turn !== undefined && isWithin(turn, position)
  })
}

export function isWithin({ BeginOffsetMillis, EndOffsetMillis }: TranscriptTurn, position: number): boolean {
  return BeginOffsetMillis <= position && position <= EndOffsetMillis
}

export interface Silence {
  from: number
  to: number
}

/** The silence after a turn, where it is long enough to be told. Whoever still speaks breaks it. */
export function findSilences(turns: readonly TranscriptTurn[]): (Silence | undefined)[] {
  let from = 0
  return turns.map(({ EndOffsetMillis }, place) => {
    from = Math.max(from, EndOffsetMillis)
    const to = turns[place + 1]?.BeginOffsetMillis ?? 0
    return to - from > SHORTEST_SILENCE_MS ? { from, to } : undefined
  })
}

/** How many words and signs of a turn have been spoken. A sign comes with the word before it. */
export function countSpokenItems(items: readonly TranscriptItem[], position: number): number {
  const next = items.findIndex(item => isWord(item) && (item.BeginOffsetMillis ?? 0) > position)
  return next < 0 ? items.length : next
}

/** A blank stands before it. */
export function isWord({ Type }: TranscriptItem): boolean {
  return Type !== 'punctuation'
}
