// Fifty components that listen to the realtime connection, and a user whose log is sent to the service.
import { useEffect, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Logger } from '@/core/logging/logger'
import { RealtimeEventType } from '@/core/service/realtime-frames'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { selectPbxAndLoadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useWebSocket } from '@/telephony/realtime/use-web-socket'

const SUBSCRIBERS = 50

/** Renders how many times its own thread has changed. */
function Subscriber({ index }: { index: number }) {
  const { subscribe } = useWebSocket()
  const [changes, setChanges] = useState(0)
  useEffect(() => {
    subscribe(RealtimeEventType.ThreadUpdated, {
      subscriptionToken: `subscriber-${index}`,
      filter: ({ payload }) => payload?.id === index,
      callback: () => setChanges(count => count + 1),
    })
  }, [subscribe, index])
  return <li>{changes}</li>
}

const live = {
  async begin(tokens: { access: string; refresh: string }, pbxId: number): Promise<void> {
    setAppSessionJwts({ access_token: tokens.access, refresh_token: tokens.refresh })
    await selectPbxAndLoadSession(getApiFamilies(), pbxId)
    const root = document.getElementById('root')
    if (!root) throw new Error('The page has no root.')
    const indexes = Array.from({ length: SUBSCRIBERS }, (_, index) => index)
    createRoot(root).render(
      <ul>
        {indexes.map(index => (
          <Subscriber key={index} index={index} />
        ))}
      </ul>,
    )
  },

  /** Logs this many lines a second, and returns the longest time in milliseconds for which the page was blocked. */
  async log(linesPerSecond: number, seconds: number): Promise<number> {
    const logger = new Logger('Bench', { pbxId: 7, userId: 1 })
    const endTime = performance.now() + seconds * 1000
    let logged = 0
    let longestMs = 0
    let last = performance.now()
    while (last < endTime) {
      await new Promise(resolve => setTimeout(resolve, 1))
      const now = performance.now()
      const due = linesPerSecond * seconds - (linesPerSecond * (endTime - now)) / 1000
      while (logged < due)
        logger.info('Something happened', { callUuid: crypto.randomUUID(), step: logged++ })
      longestMs = Math.max(longestMs, now - last)
      last = now
    }
    return longestMs
  },
}

declare global {
  interface Window {
    live: typeof live
  }
}
window.live = live

// The browser sends each line of the console to Playwright, which costs more than the logging that is measured.
console.log = () => {}
