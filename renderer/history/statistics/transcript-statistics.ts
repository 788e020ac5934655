// The figures of a call for the pages that show statistics. Shares range from 0 to 1.
import type { CallTranscriptReport, ValueBySpeaker } from '@/core/service/call-transcripts'

const QUARTERS = 4

/** The sentiment scores of both sides in one quarter of a call's duration. */
export interface CallQuarterSentiment {
  office: number
  patient: number
}

type NumberBySide = { office: number; patient: number }

interface TranscriptStatistics {
  holdSeconds: number
  holdShare: number
  officeSeconds: number
  patientSeconds: number
  talkingShare: number
  listeningShare: number
  wordsPerMinute: number
  interruptions: { total: number; office: number; patient: number }
  /** Sentiment scores range from -5 to 5. */
  quarters: CallQuarterSentiment[]
  overall: NumberBySide
}

export function getTranscriptStatistics({
  ConversationCharacteristics: characteristics,
}: CallTranscriptReport): TranscriptStatistics {
  const { NonTalkTime, TalkTime, TalkSpeed, Interruptions, Sentiment } = characteristics
  const holdSeconds = toSeconds(NonTalkTime?.TotalTimeMillis ?? 0)
  const talkSeconds = readBoth(TalkTime?.DetailsByParticipant, time => toSeconds(time.TotalTimeMillis))
  const interruptionCounts = readBoth(Interruptions?.InterruptionsByInterrupter, list => list.length)
  return {
    holdSeconds,
    holdShare: calculateRatio(holdSeconds, toSeconds(characteristics.TotalConversationDurationMillis)),
    officeSeconds: talkSeconds.office,
    patientSeconds: talkSeconds.patient,
    talkingShare: calculateRatio(talkSeconds.office, talkSeconds.office + talkSeconds.patient),
    listeningShare: calculateRatio(talkSeconds.patient, talkSeconds.office + talkSeconds.patient),
    wordsPerMinute: TalkSpeed?.DetailsByParticipant?.AGENT?.AverageWordsPerMinute ?? 0,
    interruptions: { total: Interruptions?.TotalCount ?? 0, ...interruptionCounts },
    quarters: Array.from({ length: QUARTERS }, (_, quarter) =>
      readBoth(Sentiment?.SentimentByPeriod?.QUARTER, scores => scores[quarter]?.Score ?? 0),
    ),
    overall: readBoth(Sentiment?.OverallSentiment, score => score),
  }
}

function readBoth<Value>(
  values: ValueBySpeaker<Value> | null | undefined,
  read: (value: Value) => number,
): NumberBySide {
  const { AGENT, CUSTOMER } = values ?? {}
  return { office: AGENT ? read(AGENT) : 0, patient: CUSTOMER ? read(CUSTOMER) : 0 }
}

export function calculateRatio(part: number, whole: number): number {
  return whole > 0 ? part / whole : 0
}

export function toPercent(share: number): number {
  return Math.round(share * 100)
}

function toSeconds(milliseconds: number): number {
  return Math.trunc(milliseconds / 1000)
}
