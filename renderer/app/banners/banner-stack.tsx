// Shows important messages above the rest of the app, one at a time.
import { useAtomValue } from 'jotai'
import { memo, useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { isCheckingOrDownloadingUpdate, useAppUpdateState } from '@/core/updates/update-state'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { classNames } from '@/ui/theme/class-names'
import { useAnnouncements } from '../announcements/use-announcements'
import { AnnouncementBanner } from './announcement-banner'
import { useBannerFocusKeeper } from './banner-focus'
import { BannerPager } from './banner-pager'
import { getSelectedBannerAfterChange, type RankedBanners, type SelectedBannerId } from './banner-selection'
import { buildBannerSlots, getBannerRank, type SystemBannerId } from './banner-slots'
import styles from './banner-stack.module.css'
import { SYSTEM_BANNERS } from './system-banners'

/**
 * Mounts a slot for each system banner and each announcement, and makes all but one inert. System
 * banners report whether they want to be visible, which changes `shownSystemIds` and with it the
 * list to page through. They have to stay mounted while hidden, or they could never report that
 * they are due.
 */
export function BannerStack() {
  const { t } = useTranslation()
  const stack = useBannerFocusKeeper()
  const { announcements, trackOnce, dismiss, setCollapsed } = useAnnouncements()
  const [shownSystemIds, setShownSystemIds] = useState<ReadonlySet<SystemBannerId>>(new Set())
  const slots = buildBannerSlots(announcements)
  // Reversed, so that index 0 is the most important banner. `filter` has made a copy, so `slots`
  // keeps its own order for rendering.
  const visibleSlots = slots.filter(({ systemId }) => !systemId || shownSystemIds.has(systemId)).reverse()
  const [selected, select] = useSelectedBanner({
    ids: visibleSlots.map(({ id }) => id),
    groupRanks: Object.fromEntries(visibleSlots.map(slot => [slot.id, getBannerRank(slot)])),
  })

  const total = visibleSlots.length
  // The hook comes first, because it would be skipped behind `||` whenever a banner is visible.
  const isOpen = useKeepsHeight(shownSystemIds) || total > 0
  // `findIndex` returns -1 if nothing is selected, and `Math.max` turns that into the most
  // important banner.
  const index = Math.max(
    0,
    visibleSlots.findIndex(({ id }) => id === selected),
  )
  const step = (offset: number) => {
    // Adding `total` keeps the result from being negative. With three banners, a step back from
    // the first is (0 - 1 + 3) % 3 = 2, the last one. The pager exists only for two or more
    // banners, so `total` isn't 0 here.
    const next = (index + offset + total) % total
    select(visibleSlots[next]?.id)
    announce(t('bannerPager.slide', { current: next + 1, total }))
  }
  const isCarousel = total > 1
  // Hidden slots have the position -1 and get no slide label, nor does a single banner.
  const getSlideAttributes = (position: number) =>
    isCarousel && position >= 0
      ? {
          role: 'group',
          'aria-roledescription': t('bannerPager.slideRole'),
          'aria-label': t('bannerPager.slide', { current: position + 1, total }),
        }
      : {}
  return (
    <div
      ref={stack}
      className={classNames(styles.stack, isOpen && styles.open)}
      {...(isCarousel && {
        role: 'region',
        'aria-roledescription': t('bannerPager.carouselRole'),
        'aria-label': t('bannerPager.carousel'),
      })}
    >
      {isCarousel && <BannerPager position={index + 1} total={total} onStep={step} />}
      <div className={styles.slots}>
        {slots.map(slot => {
          // Compares by identity, which works because `visibleSlots` holds the same objects as
          // `slots`.
          const position = visibleSlots.indexOf(slot)
          const isVisible = total > 0 && position === index
          // `data-slot` and `inert` are also what the focus keeper reads to find the banner that
          // takes over the focus.
          return (
            <div
              key={slot.id}
              className={styles.slot}
              data-slot={slot.id}
              inert={!isVisible}
              {...getSlideAttributes(position)}
            >
              {slot.systemId ? (
                <SystemBanner id={slot.systemId} onShownChange={setShownSystemIds} />
              ) : (
                <AnnouncementBanner
                  announcement={slot.announcement}
                  isVisible={isVisible}
                  onTrack={trackOnce}
                  onDismiss={dismiss}
                  onCollapsedChange={setCollapsed}
                />
              )}
            </div>
          )
        })}
      </div>
    </div>
  )
}

/**
 * Returns whether the stack keeps its height for a banner that is hidden only until a call or a check for updates ends.
 * Otherwise, the page would move under the pointer.
 */
function useKeepsHeight(shownIds: ReadonlySet<SystemBannerId>): boolean {
  const hasCalls = useAtomValue(hasCallsAtom)
  const isUpdating = useAppUpdateState(isCheckingOrDownloadingUpdate)
  // A check for updates takes away the downloaded state and so hides the version banner for a
  // while. The clock banner pauses for calls only.
  const hasVersionBanner = useValueBeforePause(shownIds.has('appVersionOutOfDate'), hasCalls || isUpdating)
  const hasClockBanner = useValueBeforePause(shownIds.has('clockSkew'), hasCalls)
  return hasVersionBanner || hasClockBanner
}

/** Returns the value, or during a pause the one before it. */
function useValueBeforePause(value: boolean, isPaused: boolean): boolean {
  const [lastValue, setLastValue] = useState(value)
  // Setting state while rendering makes React render again before the children. The comparison
  // ends this after one round. If a call changes the value from true to false, the pause keeps
  // true until the call ends.
  if (!isPaused && lastValue !== value) setLastValue(value)
  return lastValue
}

interface SystemBannerSlotProps {
  id: SystemBannerId
  /**
   * Takes an updater instead of a set, so that several banners reporting together build on each
   * other's changes.
   */
  onShownChange: (change: (ids: ReadonlySet<SystemBannerId>) => ReadonlySet<SystemBannerId>) => void
}

/** Memoized, because the stack re-renders every minute to check the times of the announcements. */
const SystemBanner = memo(function SystemBanner({ id, onShownChange }: SystemBannerSlotProps) {
  const Banner = SYSTEM_BANNERS[id]
  // Has to keep its identity, because the version banner reports again whenever the callback
  // changes.
  const handleShownChange = useCallback(
    (isShown: boolean) =>
      onShownChange(ids => {
        // Returning the same set tells React that nothing changed, so a repeated report doesn't
        // render the stack again.
        if (ids.has(id) === isShown) return ids
        return new Set(isShown ? [...ids, id] : [...ids].filter(other => other !== id))
      }),
    [id, onShownChange],
  )
  return <Banner onShowCallback={handleShownChange} />
})

/** Returns the banner that the user paged to, and its setter. A new, more important banner resets it. */
function useSelectedBanner(list: RankedBanners): [SelectedBannerId, (id: SelectedBannerId) => void] {
  // The list is kept with the selection, because finding a neighbor of a lost banner needs the
  // order from before the change.
  const [state, setState] = useState<{ list: RankedBanners; selected: SelectedBannerId }>({
    list,
    selected: undefined,
  })
  // Compares the ids as text, because the list is a new object in each render. Comparing objects
  // would set state without end.
  if (state.list.ids.join('|') !== list.ids.join('|')) {
    setState({ list, selected: getSelectedBannerAfterChange(state.selected, state.list, list) })
  }
  // Stores the current list along with the selection, so that the next change is compared with
  // what the user saw when paging.
  return [state.selected, selected => setState({ list, selected })]
}
