import { expect, it } from 'vitest'
import { formatVoicemailTime } from '../tile-popovers/format-voicemail-time'
import { formatCompactDuration } from './format-call'

it('formats durations in at most two units', () => {
  expect([0, 59, 60, 185, 3600, 3725].map(formatCompactDuration)).toEqual([
    '0s',
    '59s',
    '1m',
    '3m 5s',
    '1h',
    '1h 2m',
  ])
})

it('formats the time of a voicemail from seconds, milliseconds and dates', () => {
  const moment = new Date(2027, 2, 9, 19, 5)
  const seconds = moment.getTime() / 1000
  for (const fields of [
    { created_epoch: seconds },
    { created_epoch: seconds * 1000 },
    { created_at: moment.toISOString() },
  ]) {
    expect(formatVoicemailTime({ id: 1, ...fields })).toMatch(/^7:05\sPM - 03\/09$/)
  }
})
