import { useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { followAnnouncements, getAnnouncement, type Politeness } from './announcer'
import styles from './announcer-region.module.css'

/** The live regions that screen readers watch. Each window's root mounts them once, and for good. */
export function AnnouncerRegion() {
  // Outside of the page's root, which an open dialog hides from screen readers.
  return createPortal(
    <>
      <LiveRegion politeness="polite" />
      <LiveRegion politeness="assertive" />
    </>,
    document.body,
  )
}

function LiveRegion({ politeness }: { politeness: Politeness }) {
  const announcement = useSyncExternalStore(followAnnouncements, () => getAnnouncement(politeness))
  return (
    <div aria-live={politeness} aria-atomic="true" className={styles.region}>
      {/* A new element each time: an equal text is spoken again. */}
      {announcement && <span key={announcement.id}>{announcement.message}</span>}
    </div>
  )
}
