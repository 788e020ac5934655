import compare from 'semver/functions/compare.js'
import valid from 'semver/functions/valid.js'
import type { ApiEnvironment } from '@/core/platform/environment'
import type { PartnerKey } from '@/core/session/partner-key'
import type { useHasRole } from '@/core/session/use-has-role'
import type { Announcement } from './announcement-format'

/** What an audience is compared with: the user, the app and the time. */
export interface AnnouncementViewerAttributes {
  now: number
  hasRole: ReturnType<typeof useHasRole>
  region: ApiEnvironment
  platform: 'web' | 'desktop'
  /** Undefined until the desktop shell has sent its edition. */
  partner: PartnerKey | undefined
  companyCountry: string | null | undefined
  /** Version of the desktop app. Undefined in browsers and until it has loaded. */
  appVersion: string | undefined
}

/** Returns whether the period and the audience of the announcement include this viewer. */
export function matchesAudience(
  { startsAt, endsAt, audience }: Announcement,
  context: AnnouncementViewerAttributes,
): boolean {
  const { now, hasRole, region, platform, partner, appVersion } = context
  if ((startsAt && now < startsAt) || (endsAt && now >= endsAt)) return false
  if (!audience) return true
  const { roles, regions, platforms, partners, countries, minVersion, maxVersion } = audience
  const country = context.companyCountry?.trim().toUpperCase()
  return (
    (!roles || roles.some(hasRole)) &&
    (!regions || regions.includes(region)) &&
    (!platforms || platforms.includes(platform)) &&
    (!partners || (partner !== undefined && partners.includes(partner || 'default'))) &&
    (!countries || (country !== undefined && countries.includes(country))) &&
    ((!minVersion && !maxVersion) || isWithin(appVersion, minVersion, maxVersion))
  )
}

function isWithin(version: string | undefined, min: string | undefined, max: string | undefined): boolean {
  if (!version || !valid(version)) return false
  return (!min || compare(version, min) >= 0) && (!max || compare(version, max) <= 0)
}
