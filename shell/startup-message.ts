// Selects a message that the service shows to users of certain versions.

const TYPES = ['none', 'info', 'error', 'question', 'warning'] as const

interface StartupMessage {
  type: (typeof TYPES)[number]
  title: string
  message: string
  buttons: { text: string; url?: string; isCancel?: boolean }[]
}

type Entry = Omit<StartupMessage, 'type'> & {
  type: string
  versions?: string[]
  startDate?: string
  endDate?: string
}

/** Returns the first message in the feed of the service that is meant for this version and this time. */
export function selectStartupMessage(
  feed: (Entry | null)[],
  version: string,
  now: number,
): StartupMessage | null {
  const isActive = ({ startDate = '', endDate = '' }: Entry) =>
    // An invalid date parses to NaN, which makes both comparisons false. It is then no limit.
    !(Date.parse(startDate) > now) && !(Date.parse(endDate) < now)
  const entry = feed.find(entry => entry?.versions?.includes(version) && isActive(entry))
  if (!entry) return null
  const { title, message, buttons } = entry
  return { type: TYPES.find(type => type === entry.type) ?? 'info', title, message, buttons }
}
