import { expect, it } from 'vitest'
import type { TranscriptSpeaker, TranscriptTurn } from '@/core/service/call-transcripts'
import {
  countTokensUntilPosition,
  findHighlightedTurnIndexesAtPosition,
  findSilenceAfterEachTurn,
} from './turns'

const turn = (from: number, to: number, speaker: TranscriptSpeaker = 'AGENT'): TranscriptTurn => ({
  ParticipantRole: speaker,
  BeginOffsetMillis: from,
  EndOffsetMillis: to,
  Sentiment: 'NEUTRAL',
  Content: '',
  Items: [],
})

/** A long turn with a remark during it, an answer, and another turn after exactly 15 seconds. */
const TURNS = [
  turn(2_000, 30_000),
  turn(5_000, 6_000, 'CUSTOMER'),
  turn(31_000, 40_000),
  turn(55_000, 60_000),
]

it.each([
  ['before the first turn', 0, [0]],
  ['while the patient agrees', 5_500, [0, 1]],
  ['between two turns', 30_500, [0]],
  ['in a silence', 50_000, [2]],
  ['after the last turn', 90_000, [3]],
])('finds the spoken turns %s', (_when, position, expected) => {
  expect(findHighlightedTurnIndexesAtPosition(TURNS, position)).toEqual(expected)
})

it('finds silences of more than 15 seconds without any speech', () => {
  expect(findSilenceAfterEachTurn(TURNS)).toEqual([undefined, undefined, undefined, undefined])
  expect(findSilenceAfterEachTurn([...TURNS.slice(0, 3), turn(55_001, 60_000)])[2]).toEqual({
    from: 40_000,
    to: 55_001,
  })
})

it('highlights a comma with the word before it', () => {
  const items = [
    { Type: 'pronunciation', Content: 'Yes', BeginOffsetMillis: 100 },
    { Type: 'punctuation', Content: ',' },
    { Type: 'pronunciation', Content: 'please', BeginOffsetMillis: 400 },
    { Type: 'punctuation', Content: '.' },
  ]
  expect([99, 100, 399, 400].map(position => countTokensUntilPosition(items, position))).toEqual([0, 2, 2, 4])
})
