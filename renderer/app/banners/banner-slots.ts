import type { AnnouncementView } from '../announcements/announcement-records'

/** All kinds of banners, the least important first. Announcements are ranked by their severity. */
const BANNER_PRIORITY = [
  'info',
  'notifications',
  'appVersionOutOfDate',
  'warning',
  'desktopAppDetection',
  'updateBlocked',
  'updatePermission',
  'clockSkew',
  'updateRequirement',
  'critical',
] as const

/** The id of a banner that is no announcement. These banners are always mounted, and decide when to be visible. */
export type SystemBannerId = Exclude<(typeof BANNER_PRIORITY)[number], AnnouncementView['severity']>

export interface SystemBannerProps {
  onShowCallback: (isShown: boolean) => void
}

type BannerSlot =
  | { id: SystemBannerId; systemId: SystemBannerId; announcement?: undefined }
  | { id: string; systemId?: undefined; announcement: AnnouncementView }

/** Returns the slots of all system banners and announcements, the least important first. */
export function buildBannerSlots(announcements: AnnouncementView[]): BannerSlot[] {
  return BANNER_PRIORITY.flatMap((group): BannerSlot[] => {
    if (!isSeverity(group)) return [{ id: group, systemId: group }]
    return announcements
      .filter(({ severity }) => severity === group)
      .map(announcement => ({ id: `announcement:${announcement.key}`, announcement }))
      .reverse()
  })
}

export function getBannerRank({ systemId, announcement }: BannerSlot): number {
  return BANNER_PRIORITY.indexOf(systemId ?? announcement.severity)
}

function isSeverity(group: (typeof BANNER_PRIORITY)[number]): group is AnnouncementView['severity'] {
  return group === 'info' || group === 'warning' || group === 'critical'
}
