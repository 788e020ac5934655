// Generates the transcript of a call. It is always the same for the same call.
import type { TranscriptSpeaker, TranscriptToken, TranscriptTurn } from '@/core/service/call-transcripts'

const WORD_MS = 400
const PAUSE_MS = 400
/** A long pause, in which the office looks up an appointment. */
const SILENCE_MS = 20_000
const SILENCE_AFTER_TURN = 4

const SENTENCES: [speaker: TranscriptSpeaker, sentiment: string, text: string][] = [
  ['AGENT', 'POSITIVE', 'Thank you for calling, how can I help you today?'],
  ['CUSTOMER', 'NEUTRAL', 'Hello, I would like to move my appointment, the number on the card is {call}.'],
  ['AGENT', 'NEUTRAL', 'Of course. Which day would suit you better?'],
  ['CUSTOMER', 'NEUTRAL', 'Thursday, if you have something after four.'],
  ['AGENT', 'NEUTRAL', 'One moment please, I have to look that up.'],
  ['AGENT', 'POSITIVE', 'We have a free chair at half past four on Thursday, does that work for you?'],
  ['CUSTOMER', 'POSITIVE', 'That is perfect, thank you.'],
  ['CUSTOMER', 'NEGATIVE', 'But my last bill was wrong, I have paid twice, and I was never called back.'],
  ['AGENT', 'NEUTRAL', 'I am sorry about that, I will ask our billing to call you this afternoon.'],
  ['CUSTOMER', 'NEUTRAL', 'Please do. Should I bring the papers of my insurance?'],
  ['AGENT', 'NEUTRAL', 'Yes, and a list of what you take, if there is anything new.'],
  ['CUSTOMER', 'NEGATIVE', 'It still hurts when I drink something cold.'],
  ['AGENT', 'NEUTRAL', 'I will write that down for the doctor. Is it on the left or on the right?'],
  ['CUSTOMER', 'NEUTRAL', 'On the left, at the back.'],
]

/** A short reply that overlaps with the other speaker. */
const SHORT_REPLY: (typeof SENTENCES)[number] = ['CUSTOMER', 'POSITIVE', 'Yes.']
const SHORT_REPLY_DELAY_MS = 1_000

export interface TranscriptOptions {
  callId: number
  /** When the call was answered and ended, in milliseconds since the start of the recording. */
  answeredAt: number
  endedAt: number
}

export function createTranscript({ callId, answeredAt, endedAt }: TranscriptOptions): TranscriptTurn[] {
  const turns: TranscriptTurn[] = []
  let time = answeredAt
  for (let number = 0; ; number++) {
    const line = SENTENCES[number % SENTENCES.length]
    const turn = line && createTurn(line, callId, time)
    if (!turn || turn.EndOffsetMillis > endedAt) return turns
    turns.push(turn)
    if (number % SENTENCES.length === 5)
      turns.push(createTurn(SHORT_REPLY, callId, time + SHORT_REPLY_DELAY_MS))
    time = turn.EndOffsetMillis + (number === SILENCE_AFTER_TURN ? SILENCE_MS : PAUSE_MS)
  }
}

function createTurn([speaker, sentiment, text]: (typeof SENTENCES)[number], callId: number, from: number) {
  const content = text.replace('{call}', String(callId))
  let moment = from
  const items = (content.match(/[\w']+|[^\w\s]/g) ?? []).map((part): TranscriptToken => {
    if (!/\w/.test(part)) return { Type: 'punctuation', Content: part }
    moment += WORD_MS
    return { Type: 'pronunciation', Content: part, BeginOffsetMillis: moment - WORD_MS }
  })
  return {
    ParticipantRole: speaker,
    BeginOffsetMillis: from,
    EndOffsetMillis: moment,
    Sentiment: sentiment,
    Content: content,
    Items: items,
  }
}
