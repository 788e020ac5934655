// Parses the announcements that the operators of the service publish with a feature flag. Each entry is checked
// separately, so that a mistake in one doesn't hide the others.
import valid from 'semver/functions/valid.js'
import { en } from 'zod/locales'
import * as z from 'zod/mini'
import { isAppPath, isHttpUrl } from '@/core/page/link-target'
import { deployment } from '@/core/platform/deployment'
import { ApiEnvironment } from '@/core/platform/environment'
import { PartnerKey } from '@/core/session/partner-key'

/**
 * This is the type after parsing, which differs from what operators write: `startsAt` and `endsAt`
 * are epoch milliseconds, and `dismissMode` is set even if the entry left it out.
 */
export type Announcement = z.output<typeof announcementFormat>
export type LocalizedText = z.output<typeof localizedText>

/** A problem in the feed. `index` is the position of the entry, or -1 for the whole feed. */
export interface AnnouncementIssue {
  index: number
  id?: string | undefined
  reason: 'invalid_envelope' | 'invalid_entry' | 'duplicate_id'
  problems: string[]
}

// The page's security policy forbids compiling code at run time.
z.config({ ...en(), jitless: true })

/**
 * The keys are normalized before the test for `en`, so `{ EN: ' Hi ' }` becomes `{ en: 'Hi' }` and
 * passes. Keys that normalize to the same code, such as `en_GB` and `en-gb`, collapse into one,
 * and the later text wins. A text with nothing left after trimming fails.
 */
const localizedText = z
  .pipe(
    z.record(z.string(), z.string().check(z.trim(), z.minLength(1))),
    z.transform(texts =>
      Object.fromEntries(Object.entries(texts).map(([code, text]) => [toLowerCaseLanguageCode(code), text])),
    ),
  )
  .check(z.refine(texts => 'en' in texts, 'English (en) text is required'))

/**
 * A precision of -1 accepts times without seconds, such as 2026-01-05T10:00Z. The offset is
 * required because Date.parse reads a date and time without one as local, which would move the
 * period from viewer to viewer.
 */
const pointInTime = z.pipe(
  z.union(
    [z.iso.datetime({ offset: true }), z.iso.datetime({ offset: true, precision: -1 })],
    'Use a date and time with "Z" or an offset',
  ),
  z.transform(text => Date.parse(text)),
)

/**
 * Trimming and upper-casing come before the pattern, so ` gb` is accepted as GB. matchesAudience
 * does the same to the viewer's country; the two must stay alike. UK fits the pattern, so it needs
 * a check of its own.
 */
const country = z.string().check(
  z.trim(),
  z.toUpperCase(),
  z.regex(/^[A-Z]{2}$/, 'Use a two-letter ISO country code, for example US'),
  z.refine(code => code !== 'UK', 'Use GB for the United Kingdom'),
)

/**
 * The text is checked but kept as written. isWithin later hands it to semver's compare, which
 * throws on a version that it can't parse.
 */
const version = z
  .string()
  .check(z.refine(text => valid(text) !== null, 'Must be a semver version, for example 1.0.95'))

/**
 * A list that is left out sets no limit, while an empty one is rejected by listOf because it would
 * match nobody. The empty partner key is written as `default` in the feed, and matchesAudience
 * translates the viewer's key in the same way.
 */
const audience = z.object({
  roles: listOf(z.enum(['admin', 'senior', 'super', 'limited', 'restricted', 'unrestricted'])),
  regions: listOf(z.enum(ApiEnvironment)),
  platforms: listOf(z.enum(['web', 'desktop'])),
  partners: listOf(z.enum(Object.values(PartnerKey).map(key => key || 'default'))),
  countries: listOf(country),
  minVersion: z.optional(version),
  maxVersion: z.optional(version),
})

/**
 * The cross-field checks see converted values, so the times are compared as numbers. Equal times
 * fail because the end is exclusive and the period would be empty. The default mode is filled in
 * last, as it depends on the severity: a critical entry without a mode gets `collapse`, an info
 * entry gets `dismiss`.
 */
const announcementFormat = z.pipe(
  z
    .object({
      id: z.string().check(z.regex(/^[a-z0-9][a-z0-9_-]*$/i, 'Use letters, digits, "-" and "_"')),
      version: z.int().check(z.positive()),
      severity: z.enum(['info', 'warning', 'critical']),
      title: localizedText,
      /** Markdown. */
      body: z.optional(localizedText),
      startsAt: z.optional(pointInTime),
      endsAt: z.optional(pointInTime),
      audience: z.optional(audience),
      dismissMode: z.optional(z.enum(['none', 'collapse', 'dismiss'])),
      cta: z.optional(
        z.object({
          label: localizedText,
          url: z
            .string()
            .check(z.refine(isApprovedLink, 'Link must be an in-app path or an approved Vantri domain')),
        }),
      ),
    })
    .check(
      z.refine(({ startsAt, endsAt }) => !startsAt || !endsAt || endsAt > startsAt, {
        error: 'endsAt must be after startsAt',
        path: ['endsAt'],
      }),
      z.refine(({ severity, dismissMode }) => severity !== 'critical' || dismissMode !== 'dismiss', {
        error: 'critical announcements cannot use dismiss',
        path: ['dismissMode'],
      }),
    ),
  z.transform(({ dismissMode, ...item }) => ({
    ...item,
    dismissMode: dismissMode ?? (item.severity === 'critical' ? 'collapse' : 'dismiss'),
  })),
)

/**
 * Entries stay unknown at this stage, so only the outer shape can make the whole feed invalid.
 */
const envelope = z.object({ announcements: z.array(z.unknown()) })

interface ParsedFeed {
  announcements: Announcement[]
  issues: AnnouncementIssue[]
}

/** Parses the feed from an object or from JSON. */
export function parseAnnouncements(payload: unknown): ParsedFeed {
  // A missing payload counts as no feed, not as a faulty one, so nothing is reported.
  if (payload === undefined || payload === null) return { announcements: [], issues: [] }
  const createInvalidFeed = (problems: string[]): ParsedFeed => ({
    announcements: [],
    issues: [{ index: -1, reason: 'invalid_envelope', problems }],
  })
  try {
    // Malformed text such as `{` makes JSON.parse throw and ends in the catch block, while a wrong
    // shape comes back as `error`. The JSON text `null` passes the check above but fails here as
    // an invalid envelope.
    const { data, error } = envelope.safeParse(typeof payload === 'string' ? JSON.parse(payload) : payload)
    return error ? createInvalidFeed(formatProblems(error)) : parseEntries(data.announcements)
  } catch {
    return createInvalidFeed(['Invalid JSON'])
  }
}

function parseEntries(entries: unknown[]): ParsedFeed {
  // Keyed by id alone, so version 2 of an id is a duplicate if version 1 came earlier. Only valid
  // entries are added: a faulty entry doesn't block a later valid one with its id.
  const announcements = new Map<string, Announcement>()
  const issues: AnnouncementIssue[] = []
  for (const [index, entry] of entries.entries()) {
    const { data: item, error } = announcementFormat.safeParse(entry)
    if (error) {
      issues.push({ index, id: readId(entry), reason: 'invalid_entry', problems: formatProblems(error) })
    } else if (announcements.has(item.id)) {
      const problems = ['An earlier entry has the same id']
      issues.push({ index, id: item.id, reason: 'duplicate_id', problems })
    } else {
      announcements.set(item.id, item)
    }
  }
  return { announcements: [...announcements.values()], issues }
}

/** Returns `en-gb` for both `en_GB` and `en-gb`. */
export function toLowerCaseLanguageCode(code: string): string {
  return code.trim().toLowerCase().replaceAll('_', '-')
}

function listOf<Item extends z.ZodMiniType>(item: Item) {
  return z.optional(z.array(item).check(z.minLength(1)))
}

/**
 * For links outside the app only the host name counts. With the domain example.com,
 * help.example.com passes and badexample.com doesn't, because the suffix includes the dot.
 */
function isApprovedLink(url: string): boolean {
  if (isAppPath(url)) return true
  const host = isHttpUrl(url) ? new URL(url).hostname : ''
  return deployment.announcementLinkDomains.some(domain => host === domain || host.endsWith(`.${domain}`))
}

/**
 * Gives lines such as `audience.countries.0: Use GB for the United Kingdom`. A problem with the
 * value as a whole has no path and is shown under `(root)`.
 */
function formatProblems({ issues }: z.core.$ZodError): string[] {
  return issues.map(({ path, message }) => `${path.join('.') || '(root)'}: ${message}`)
}

/**
 * Reads the id from the raw entry, since a failed parse returns no item. Without a usable id, the
 * issue can only be found by its index.
 */
function readId(entry: unknown): string | undefined {
  const id = typeof entry === 'object' && entry !== null && 'id' in entry ? entry.id : undefined
  return typeof id === 'string' ? id : undefined
}
