import { startOfDay } from '@/core/formats/dates'

interface Entry {
  created_at: string
  /** Entries with the same value here have the same sender. */
  sender: unknown
}

interface Day<Shown> {
  /** The start of the day as a timestamp. */
  start: number
  entries: {
    entry: Shown
    /** Whether the sender or the minute differs from the entry before. Only then, sender and time are shown. */
    isFirst: boolean
  }[]
}

const MINUTE_MS = 60_000

/** Groups entries by day and keeps their order. */
export function groupMessagesByDay<Shown extends Entry>(entries: readonly Shown[]): Day<Shown>[] {
  const days: Day<Shown>[] = []
  let previous: { sender: unknown; minute: number } | undefined
  for (const entry of entries) {
    const moment = new Date(entry.created_at)
    const start = startOfDay(moment).getTime()
    const minute = Math.floor(moment.getTime() / MINUTE_MS)
    let day = days.at(-1)
    if (day?.start !== start) {
      day = { start, entries: [] }
      days.push(day)
      previous = undefined
    }
    const isFirst = previous?.sender !== entry.sender || previous?.minute !== minute
    day.entries.push({ entry, isFirst })
    previous = { sender: entry.sender, minute }
  }
  return days
}
