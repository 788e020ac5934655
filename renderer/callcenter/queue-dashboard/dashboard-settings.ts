// Settings of the queue dashboard. They are stored until the tab or window closes.
import { useState } from 'react'
import { parseStoredNumber, parseStoredObject } from '@/core/storage/stored-value-parsers'

export interface QueueDashboardPreferences {
  /** Milliseconds from one poll to the next. */
  refreshInterval: number
  /** Seconds after which a caller has waited too long. */
  holdAlertThreshold: number
  /** The figures cover the calls of this many past minutes. */
  sampleHistoryMinutes: number
}

const KEY = 'com.vantri.reports.queuedashboard'
const DEFAULTS: QueueDashboardPreferences = {
  refreshInterval: 15_000,
  holdAlertThreshold: 45,
  sampleHistoryMinutes: 720,
}

const asSettings = parseStoredObject<QueueDashboardPreferences>({
  refreshInterval: parseStoredNumber,
  holdAlertThreshold: parseStoredNumber,
  sampleHistoryMinutes: parseStoredNumber,
})

export function useQueueDashboardPreferences() {
  const [settings, setSettings] = useState(readSettings)
  const change = (changes: Partial<QueueDashboardPreferences>) => {
    const next = { ...settings, ...changes }
    sessionStorage.setItem(KEY, JSON.stringify(next))
    setSettings(next)
  }
  return [settings, change] as const
}

function readSettings(): QueueDashboardPreferences {
  try {
    return asSettings(JSON.parse(sessionStorage.getItem(KEY) ?? 'null')) ?? DEFAULTS
  } catch {
    return DEFAULTS
  }
}
