import { startOfDay } from '@/core/formats/dates'

interface Entry {
  created_at: string
  /** Whose entries are told apart. */
  sender: unknown
}

interface Day<Shown> {
  /** When it began. */
  start: number
  entries: {
    entry: Shown
    /** Somebody else, or another minute, than the entry above: it says who and when. */
    isFirst: boolean
  }[]
}

const MINUTE_MS = 60_000

/** Entries in their order, under the day on which each was written. */
export function groupByDay<Shown extends Entry>(entries: readonly Shown[]): Day<Shown>[] {
  const days: Day<Shown>[] = []
  let before: { sender: unknown; minute: number } | undefined
  for (const entry of entries) {
    const moment = new Date(entry.created_at)
    const start = startOfDay(moment).getTime()
    const minute = Math.floor(moment.getTime() / MINUTE_MS)
    let day = days.at(-1)
    if (day?.start !== start) {
      day = { start, entries: [] }
      days.push(day)
      before = undefined
    }
    const isFirst = before?.sender !== entry.sender || before?.minute !== minute
    day.entries.push({ entry, isFirst })
    before = { sender: entry.sender, minute }
  }
  return days
}
