import { useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import {
  getScreenReaderAnnouncement,
  type ScreenReaderPoliteness,
  watchScreenReaderAnnouncements,
} from './announcer'
import styles from './announcer-region.module.css'

/** The live regions whose text screen readers read aloud. The root component of each window renders them once. */
export function AnnouncerRegion() {
  // The regions are outside of the root element, because open dialogs hide the root element from screen readers.
  return createPortal(
    <>
      <LiveRegion politeness="polite" />
      <LiveRegion politeness="assertive" />
    </>,
    document.body,
  )
}

function LiveRegion({ politeness }: { politeness: ScreenReaderPoliteness }) {
  const announcement = useSyncExternalStore(watchScreenReaderAnnouncements, () =>
    getScreenReaderAnnouncement(politeness),
  )
  return (
    <div aria-live={politeness} aria-atomic="true" className={styles.region}>
      {/* The key creates a new element for each message, so that a repeated message is read again. */}
      {announcement && <span key={announcement.id}>{announcement.message}</span>}
    </div>
  )
}
