// Decides which banner stays selected while others appear and disappear.

/** All banners that the user can page through, the most important first. */
export interface RankedBanners {
  ids: string[]
  /** Ranks by banner id. A higher rank is more important. */
  groupRanks: Record<string, number>
}

/** The id of the banner that the user paged to. Undefined selects the most important one. */
export type SelectedBannerId = string | undefined

/** Returns what to select after banners appeared or disappeared. A new, more important banner resets the selection. */
export function getSelectedBannerAfterChange(
  selected: SelectedBannerId,
  previous: RankedBanners,
  next: RankedBanners,
): SelectedBannerId {
  if (selected === undefined) return undefined
  const position = next.ids.indexOf(selected)
  if (position < 0) return resolveSelectedBanner(selected, previous, next)
  return next.ids.slice(0, position).some(id => !previous.ids.includes(id)) ? undefined : selected
}

/** Returns what to select after the selected banner disappeared. Undefined stands for the most important banner. */
export function resolveSelectedBanner(
  selected: string,
  previous: RankedBanners,
  next: RankedBanners,
): SelectedBannerId {
  const remainingId = previous.ids
    .slice(0, Math.max(0, previous.ids.indexOf(selected)))
    .findLast(id => next.ids.includes(id))
  const remainingPosition = remainingId === undefined ? -1 : next.ids.indexOf(remainingId)
  const rank = previous.groupRanks[selected] ?? -1
  const isNewAndMoreImportant = (id: string, position: number) =>
    !previous.ids.includes(id) && (position < remainingPosition || (next.groupRanks[id] ?? -1) > rank)
  return next.ids.some(isNewAndMoreImportant) ? undefined : (next.ids[remainingPosition + 1] ?? remainingId)
}
