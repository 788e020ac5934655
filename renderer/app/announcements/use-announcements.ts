/*
 * Turns the parsed feed into the list that the current user gets to see. Announcements are
 * filtered by the viewer's attributes, sorted, checked against the stored records and reduced to
 * one language. The records come from an atom, so a dismissal or a collapse leads to a new list at
 * once. Without a user the list is empty, because records belong to a user.
 */
import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useTimeEveryMinute } from '@/core/page/current-minute'
import { getApiEnvironment } from '@/core/platform/environment'
import { getAppKind, getAppVersion, isDesktopApp } from '@/core/platform/platform'
import { resolvePartnerKey } from '@/core/session/partner-key'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-session'
import { useBuildPartnerId } from '@/ui/branding/use-partner-key'
import { type LocalizedText, toLowerCaseLanguageCode } from './announcement-format'
import {
  type AnnouncementView,
  announcementRecordsAtom,
  dismiss,
  getAnnouncementRecordKey,
  pruneAnnouncementRecords,
  setCollapsed,
  trackOnce,
} from './announcement-records'
import { type AnnouncementViewerAttributes, matchesAudience } from './audience'
import { useAnnouncementsPayload } from './use-announcements-payload'

/** Returns the announcements for the current user, and functions to track, dismiss and collapse them. */
export function useAnnouncements() {
  const { i18n } = useTranslation()
  const { announcements, hasValidPayload } = useAnnouncementsPayload()
  const userId = useUserSession(session => session.sessionUser?.id)
  const records = useAtomValue(announcementRecordsAtom)
  const context = useAnnouncementViewer()
  useEffect(() => {
    // Requires a valid feed, because the empty list of a missing or broken one would delete all
    // records of this user and bring dismissed announcements back.
    if (hasValidPayload && userId !== undefined) pruneAnnouncementRecords(userId, announcements)
  }, [hasValidPayload, userId, announcements])

  const views: AnnouncementView[] = []
  if (userId !== undefined) {
    const matching = announcements.filter(announcement => matchesAudience(announcement, context))
    // The latest start comes first. Announcements without a start count as 0 and follow the dated
    // ones, and equal starts keep the order of the feed.
    for (const announcement of matching.toSorted((a, b) => (b.startsAt ?? 0) - (a.startsAt ?? 0))) {
      const { id, version, severity, dismissMode, title, body, cta } = announcement
      const key = getAnnouncementRecordKey(userId, announcement)
      // The mode is checked along with the record: if the same version is changed from `dismiss`
      // to `collapse`, it shows again for users who had dismissed it.
      if (dismissMode === 'dismiss' && records[key]?.dismissed) continue
      const selectText = (texts: LocalizedText) => selectLocalizedText(texts, i18n.language)
      views.push({
        ...{ key, id, version, severity, dismissMode },
        title: selectText(title),
        body: body && selectText(body),
        cta: cta && { label: selectText(cta.label), url: cta.url },
        isCollapsed: dismissMode === 'collapse' && records[key]?.collapsed === true,
      })
    }
  }
  return { announcements: views, trackOnce, dismiss, setCollapsed }
}

/** Returns the text in the user's language, in its base language (`en` for `en-GB`), or in English. */
function selectLocalizedText(texts: LocalizedText, language: string): string {
  // The codes of the feed went through the same function, so a text under `de_AT` is found for
  // `de-AT`. The lookup tries `de-at`, then `de`, then `en`, which the format requires.
  const code = toLowerCaseLanguageCode(language)
  return texts[code] ?? texts[code.split('-')[0] ?? ''] ?? texts.en ?? ''
}

function useAnnouncementViewer(): AnnouncementViewerAttributes {
  // While this is null, the partner stays undefined and announcements limited to partners don't
  // match, not even those for `default`.
  const buildPartnerId = useBuildPartnerId()
  const pbxPartnerKey = useUserSession(session => session.pbx?.partner?.key)
  // The hooks inside this object must run on every render in the same order, so none of them may
  // move behind a condition.
  return {
    now: useTimeEveryMinute(),
    hasRole: useHasRole(),
    region: getApiEnvironment(),
    platform: getAppKind(),
    partner: buildPartnerId === null ? undefined : resolvePartnerKey(buildPartnerId, pbxPartnerKey),
    companyCountry: useUserSession(session => session.pbx?.company_country),
    appVersion: useDesktopAppVersion(),
  }
}

function useDesktopAppVersion(): string | undefined {
  const [version, setVersion] = useState<string>()
  // The version arrives after the first render. Until then, and in browsers, announcements with a
  // minimum or maximum version don't match.
  useEffect(() => {
    if (isDesktopApp()) getAppVersion().then(setVersion)
  }, [])
  return version
}
