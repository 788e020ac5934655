// How a supervisor watches the queues. It lasts as long as the window, reloads included.
import { useState } from 'react'
import { asNumber, asObject } from '@/core/storage/stored-shapes'

export interface DashboardSettings {
  /** Milliseconds from one poll to the next. */
  refreshInterval: number
  /** After so many seconds a caller has waited too long. */
  holdAlertThreshold: number
  /** What the figures are counted from. */
  sampleHistoryMinutes: number
}

const KEY = 'com.vantri.reports.queuedashboard'
const DEFAULTS: DashboardSettings = {
  refreshInterval: 15_000,
  holdAlertThreshold: 45,
  sampleHistoryMinutes: 720,
}

const asSettings = asObject<DashboardSettings>({
  refreshInterval: asNumber,
  holdAlertThreshold: asNumber,
  sampleHistoryMinutes: asNumber,
})

export function useDashboardSettings() {
  const [settings, setSettings] = useState(readSettings)
  const change = (changes: Partial<DashboardSettings>) => {
    const next = { ...settings, ...changes }
    sessionStorage.setItem(KEY, JSON.stringify(next))
    setSettings(next)
  }
  return [settings, change] as const
}

function readSettings(): DashboardSettings {
  try {
    return asSettings(JSON.parse(sessionStorage.getItem(KEY) ?? 'null')) ?? DEFAULTS
  } catch {
    return DEFAULTS
  }
}
