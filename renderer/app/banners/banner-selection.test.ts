/*
 * Checks which banner is selected after the list changes, as tables of space-separated ids with
 * the most important first. An expected undefined means that the selection falls back to the most
 * important banner.
 */
import { expect, it } from 'vitest'
import { getSelectedBannerAfterChange, type RankedBanners, resolveSelectedBanner } from './banner-selection'
import { buildBannerSlots, getBannerRank } from './banner-slots'

/**
 * System banners get their real ranks. The severities in `getRank` repeat their positions in the
 * priority list, so they have to change along with it.
 */
const RANKS = new Map(buildBannerSlots([]).map(slot => [slot.id, getBannerRank(slot)]))
/** Returns the rank of a banner. `warning-2` stands for the second announcement with the severity "warning". */
const getRank = (id: string) =>
  RANKS.get(id) ?? { info: 0, warning: 3, critical: 9 }[id.replace(/-.*/, '')] ?? -1

function createList(text: string): RankedBanners {
  // Without the filter, an empty text would become a list with one empty id.
  const ids = text.split(' ').filter(Boolean)
  return { ids, groupRanks: Object.fromEntries(ids.map(id => [id, getRank(id)])) }
}

// In the third row, `clockSkew` is the nearest banner left above the lost one, so the banner after
// it, `info-1`, is selected.
it.each([
  ['clockSkew warning-1', 'warning-1', 'clockSkew info-1', 'info-1'],
  ['clockSkew warning-1', 'warning-1', 'clockSkew', 'clockSkew'],
  ['clockSkew warning-1 info-1', 'warning-1', 'clockSkew info-1', 'info-1'],
  ['clockSkew warning-1', 'clockSkew', 'warning-1 info-1', 'warning-1'],
  ['warning-1 info-1', 'info-1', 'critical-1 warning-1', undefined],
  ['clockSkew warning-1 info-1', 'info-1', 'clockSkew updateBlocked warning-1', undefined],
  ['warning-1', 'warning-1', '', undefined],
])('when the banners %s lose %s and become %s, selects %s', (before, selected, after, next) => {
  expect(resolveSelectedBanner(selected, createList(before), createList(after))).toBe(next)
})

// The selected banner is still there in these rows, so only a new banner above it resets the
// selection.
it.each([
  ['updateRequirement clockSkew', 'clockSkew', 'updateRequirement clockSkew info-1', 'clockSkew'],
  ['updateRequirement clockSkew', 'clockSkew', 'updateRequirement clockSkew warning-1', 'clockSkew'],
  ['updateRequirement clockSkew', 'clockSkew', 'critical-1 updateRequirement clockSkew', undefined],
  ['clockSkew warning-1', 'warning-1', 'warning-1', 'warning-1'],
  ['clockSkew warning-1', undefined, 'warning-1', undefined],
])('when the banners %s with %s selected become %s, selects %s', (before, selected, after, next) => {
  expect(getSelectedBannerAfterChange(selected, createList(before), createList(after))).toBe(next)
})
