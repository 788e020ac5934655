/*
 * Checks the dashboard's formatting, the order of callers, the status of agents and the figures of
 * the statistics panel. Most tests call the pure functions directly. The last one renders the
 * panel with the real settings hook, so it also covers reading from session storage.
 */
import { render } from '@testing-library/react'
import { expect, it } from 'vitest'
import type { QueueAgent, QueueStatistics } from '@/core/service/queues'
import { formatQueueAgentTimestamp, formatTalkTime, getQueueAgentStatusDisplay } from './agent-labels'
import { useQueueDashboardPreferences } from './dashboard-settings'
import { QueueStatisticsPanel } from './queue-statistics-panel'
import { formatWaitingTime, sortQueueCallers } from './waiting-time'

it('formats waiting times, talk times and dates', () => {
  expect([45, 120, 125].map(formatWaitingTime)).toEqual(['45 sec', '2 min', '2 min, 5 sec'])
  // A missing or negative time counts as 0, and hours appear only from 3600 seconds: 3725 is 3600
  // + 2 × 60 + 5.
  expect([undefined, -3, 45, 3725].map(seconds => formatTalkTime(seconds))).toEqual([
    '0 min, 0 sec',
    '0 min, 0 sec',
    '0 min, 45 sec',
    '1 hr, 2 min, 5 sec',
  ])
  expect([0, null].map(seconds => formatQueueAgentTimestamp(seconds))).toEqual(['-', '-'])
  // The date is built in local time, so the test passes in any time zone; month 2 is March. `\s`
  // also accepts the narrow no-break space that some ICU data puts before PM.
  expect(formatQueueAgentTimestamp(new Date(2026, 2, 5, 14, 7).getTime() / 1000)).toMatch(/^Mar 5, 2:07\sPM$/)
})

it('lists waiting callers first, and the longest wait first', () => {
  // The answered caller has the highest score and still belongs last. The one without a state
  // counts as waiting, so 20 falls between 50 and 5.
  const callers = [
    { uuid: 'answered', state: 'Answered', score: 900 },
    { uuid: 'short', state: 'Waiting', score: 5 },
    { uuid: 'long', state: 'Trying', score: 50 },
    { uuid: 'unknown', score: 20 },
  ]
  expect(sortQueueCallers(callers).map(({ uuid }) => uuid)).toEqual(['long', 'unknown', 'short', 'answered'])
})

// Idle and available together give Available, while waiting gives Ready. A break outranks the
// state, and an unknown state leaves the label empty and the color gray.
it.each([
  ['idle', 'available', 'Available', 'green'],
  ['waiting', 'available', 'Ready', 'green'],
  ['in_a_queue_call', 'available', 'On Call', 'purple'],
  ['idle', 'on_break', 'Break', 'orange'],
  ['dreaming', 'available', '', 'gray'],
])('shows an agent who is %s and %s as %j', (state, status, label, colorPalette) => {
  const agent: QueueAgent = { agent: 'a@b', name: 'Anna', extension: '1001', state, status }
  expect(getQueueAgentStatusDisplay(agent)).toEqual({ label, colorPalette })
  expect(getQueueAgentStatusDisplay({ ...agent, _customDisplayStatus: 'Training' }).label).toBe('Training')
})

/**
 * Hooks run only inside a component, so this one connects the settings to the panel.
 */
function Figures({ summary }: { summary: QueueStatistics }) {
  const [settings, change] = useQueueDashboardPreferences()
  return (
    <QueueStatisticsPanel {...{ summary, settings }} onSettingsChange={change}>
      Callers
    </QueueStatisticsPanel>
  )
}

it('shows 0% without calls, and rounds seconds before formatting them', () => {
  // Incomplete settings, as stored by another version, are replaced by the defaults.
  sessionStorage.setItem('com.vantri.reports.queuedashboard', '{"sampleHistoryMinutes":30}')
  const none = { total_answered: 0, total_canceled: 0, avg_wait_seconds: 0, avg_cancel_seconds: 0 }
  // 59.6 must round to 60 before it is split, giving 01:00 rather than 00:60. An hour adds a third
  // part, and zero calls must give 0% instead of NaN.
  const summary = { ...none, total_calls: 0, max_wait_seconds: 59.6, max_cancel_seconds: 3600 }
  const { container } = render(<Figures summary={summary} />)
  const figures = [...container.querySelectorAll('dd')].map(({ textContent }) => textContent)
  expect(figures).toEqual(['0%', '01:00', '01:00:00', '00:00', '0%', '00:00'])
  // The default of 720 minutes is 12 hours; the stored 30 must not survive on its own.
  expect(container.textContent).toContain('12 hr')
})
