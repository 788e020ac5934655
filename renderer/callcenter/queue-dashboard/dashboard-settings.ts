// Settings of the queue dashboard. They are stored until the tab or window closes.
import { useState } from 'react'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'

export interface QueueDashboardPreferences {
  /** Milliseconds from one poll to the next. */
  refreshInterval: number
  /** Seconds after which a caller has waited too long. */
  holdAlertThreshold: number
  /** The figures cover the calls of this many past minutes. */
  sampleHistoryMinutes: number
}

const STORAGE_KEY = 'com.vantri.reports.queuedashboard'
const DEFAULTS: QueueDashboardPreferences = {
  refreshInterval: 15_000,
  holdAlertThreshold: 45,
  sampleHistoryMinutes: 720,
}

const parseSettings = createStoredObjectParser<QueueDashboardPreferences>({
  refreshInterval: parseStoredNumber,
  holdAlertThreshold: parseStoredNumber,
  sampleHistoryMinutes: parseStoredNumber,
})

export function useQueueDashboardPreferences() {
  const [settings, setSettings] = useState(loadSettings)
  const changeSettings = (changes: Partial<QueueDashboardPreferences>) => {
    const next = { ...settings, ...changes }
    sessionStorage.setItem(STORAGE_KEY, JSON.stringify(next))
    setSettings(next)
  }
  return [settings, changeSettings] as const
}

function loadSettings(): QueueDashboardPreferences {
  try {
    return parseSettings(JSON.parse(sessionStorage.getItem(STORAGE_KEY) ?? 'null')) ?? DEFAULTS
  } catch {
    return DEFAULTS
  }
}
