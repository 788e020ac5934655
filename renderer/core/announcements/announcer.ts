// Announces messages to screen readers. Each message is in a live region (see `AnnouncerRegion`) for a few seconds. Of
// several messages within a second, only the first and the last one are announced.
import { useCallback, useEffect, useState } from 'react'

export type ScreenReaderPoliteness = 'polite' | 'assertive'

interface Announcement {
  id: number
  message: string
}

/** Identifies a component that clears its own announcements. */
type Owner = symbol

interface OwnAnnouncement extends Announcement {
  announcedAt: number
  owner: Owner | undefined
}

const SHOWN_MS = 5_000
const MIN_INTERVAL_MS = 1_000

const listeners = new Set<() => void>()
let lastId = 0

class Channel {
  #current: OwnAnnouncement | undefined
  #pending: { message: string; owner: Owner | undefined } | undefined
  #clearTimer: ReturnType<typeof setTimeout> | undefined
  #pendingTimer: ReturnType<typeof setTimeout> | undefined

  get current(): Announcement | undefined {
    return this.#current
  }

  announce(message: string, owner?: Owner): void {
    const age = this.#current ? Date.now() - this.#current.announcedAt : Number.POSITIVE_INFINITY
    const isRepeated = message === this.#current?.message && age < MIN_INTERVAL_MS
    if (!message || isRepeated || message === this.#pending?.message) return
    if (age >= MIN_INTERVAL_MS) {
      this.#show(message, owner)
      return
    }
    this.#pending = { message, owner }
    this.#pendingTimer ??= setTimeout(() => this.#showPending(), MIN_INTERVAL_MS - age)
  }

  clear(owner: Owner): void {
    if (this.#pending?.owner === owner) this.#dropPending()
    if (this.#current?.owner === owner) this.#setCurrent(undefined)
  }

  #showPending(): void {
    if (this.#pending) this.#show(this.#pending.message, this.#pending.owner)
  }

  #dropPending(): void {
    clearTimeout(this.#pendingTimer)
    this.#pendingTimer = undefined
    this.#pending = undefined
  }

  #show(message: string, owner: Owner | undefined): void {
    this.#dropPending()
    this.#setCurrent({ id: ++lastId, message, announcedAt: Date.now(), owner })
    this.#clearTimer = setTimeout(() => this.#setCurrent(undefined), SHOWN_MS)
  }

  #setCurrent(next: OwnAnnouncement | undefined): void {
    clearTimeout(this.#clearTimer)
    this.#current = next
    for (const listener of listeners) listener()
  }
}

const channels = { polite: new Channel(), assertive: new Channel() }

export function announce(message: string, politeness: ScreenReaderPoliteness = 'polite'): void {
  channels[politeness].announce(message)
}

interface AnnouncerOptions {
  clearWhenChanged?: unknown
}

/**
 * Returns `announce` for a component. If `options` is given, the announcements of the component are cleared when it
 * unmounts and when `clearWhenChanged` changes.
 */
export function useAnnouncer(options?: AnnouncerOptions): typeof announce {
  const [owner] = useState(() => Symbol('announcer'))
  const clearsAnnouncements = options !== undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of `clearWhenChanged` must run the cleanup
  useEffect(() => {
    if (!clearsAnnouncements) return
    return () => {
      for (const channel of Object.values(channels)) channel.clear(owner)
    }
  }, [clearsAnnouncements, owner, options?.clearWhenChanged])
  return useCallback(
    (message, politeness = 'polite') => channels[politeness].announce(message, owner),
    [owner],
  )
}

export function getScreenReaderAnnouncement(politeness: ScreenReaderPoliteness): Announcement | undefined {
  return channels[politeness].current
}

export function watchScreenReaderAnnouncements(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}
