import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import type { CallTranscriptReport, ConversationStatistics } from '@/core/service/call-transcripts'
import { TranscriptStatisticsSidebar } from './statistics-column'
import { TranscriptStatisticsTabContent } from './statistics-tab'

/** Creates the report about a call of 100 seconds without speech. `overrides` replaces its figures. */
function createReport(overrides: Partial<ConversationStatistics> = {}): CallTranscriptReport {
  return {
    JobName: 'call-1',
    Transcript: [],
    ConversationCharacteristics: {
      TotalConversationDurationMillis: 100_000,
      TalkTime: { DetailsByParticipant: { AGENT: null } },
      Sentiment: { OverallSentiment: {} },
      ContactSummary: {},
      ...overrides,
    },
  }
}

const isRed = (text: string | RegExp) =>
  screen.getByText(text).parentElement?.querySelector('[data-red]') != null

it('shows a call without speech', () => {
  render(<TranscriptStatisticsSidebar report={createReport({ TotalConversationDurationMillis: 0 })} />)
  for (const text of ['0:00 (0% of call)', 'Talking: 0:00 (0%)', 'Listening: 0:00 (0%)']) {
    expect(screen.getByText(text)).toBeDefined()
  }
  expect(screen.queryByText('Call Summary')).toBeNull()
})

it('highlights a hold of a fifth of the call beside the transcript, and of half of it in the tab', () => {
  const report = createReport({ NonTalkTime: { TotalTimeMillis: 20_900 } })
  const { unmount } = render(<TranscriptStatisticsSidebar report={report} />)
  expect(isRed('0:20 (20% of call)')).toBe(true)
  unmount()
  const { rerender } = render(<TranscriptStatisticsTabContent report={report} />)
  expect(isRed('20% of call')).toBe(false)
  rerender(
    <TranscriptStatisticsTabContent report={createReport({ NonTalkTime: { TotalTimeMillis: 50_000 } })} />,
  )
  expect(isRed('50% of call')).toBe(true)
})

it.each([
  [110, true],
  [111, false],
  [159, false],
  [160, true],
])('highlights %i words per minute: %s', (words, expected) => {
  const speed = { DetailsByParticipant: { AGENT: { AverageWordsPerMinute: words } } }
  render(<TranscriptStatisticsSidebar report={createReport({ TalkSpeed: speed })} />)
  expect(isRed(`${words} Words Per Minute (averaged)`)).toBe(expected)
})

it('gives each sentiment its color', () => {
  const scores = [2, 2.01, -0.01, 0].map(Score => ({ Score }))
  const mood = { OverallSentiment: {}, SentimentByPeriod: { QUARTER: { CUSTOMER: scores } } }
  render(<TranscriptStatisticsTabContent report={createReport({ Sentiment: mood })} />)
  const chart = screen.getByRole('img', { name: 'Patient: 2, 2.01, -0.01, 0; Office: 0, 0, 0, 0' })
  const moods = [...chart.querySelectorAll('[data-speaker=patient] circle')].map(dot =>
    dot.getAttribute('data-mood'),
  )
  expect(moods).toEqual(['neutral', 'good', 'bad', 'neutral'])
})
