/** The IANA ids of the time zone names that phones, voicemail boxes and older records use. */
const ZONE_NAME_TO_IANA = new Map([
  ['Alaska', 'America/Anchorage'],
  ['Arizona', 'America/Phoenix'],
  ['Atlantic Time (Canada)', 'America/Halifax'],
  ['Central Time (US & Canada)', 'America/Chicago'],
  ['Eastern Time (US & Canada)', 'America/New_York'],
  ['Greenwich Mean Time (UK)', 'Europe/London'],
  ['Hawaii', 'Pacific/Honolulu'],
  ['Indiana (East)', 'America/Indiana/Indianapolis'],
  ['Mountain Time (US & Canada)', 'America/Denver'],
  ['Pacific Time (US & Canada)', 'America/Los_Angeles'],
  ['Puerto Rico', 'America/Puerto_Rico'],
  ['UTC', 'Etc/UTC'],
])

/** Returns the IANA id of a stored time zone, or undefined if it is unknown. */
export function toIanaTimeZone(zone: string): string | undefined {
  const id = ZONE_NAME_TO_IANA.get(zone) ?? zone
  try {
    new Intl.DateTimeFormat('en', { timeZone: id })
    return id
  } catch {
    return undefined
  }
}

/** Time zone options for phones and voicemail boxes. `content` is a text or a translation key. */
export const TIME_ZONE_OPTIONS = [
  'Alaska',
  'Arizona',
  'Atlantic Time (Canada)',
  'Central Time (US & Canada)',
  'Eastern Time (US & Canada)',
  'Greenwich Mean Time (UK)',
  'Hawaii',
  'Indiana (East)',
  'Mountain Time (US & Canada)',
  'Pacific Time (US & Canada)',
  'America/Vancouver',
  'Puerto Rico',
].map(name => ({
  value: name,
  content: name === 'America/Vancouver' ? 'extensions.timezones.america_vancouver' : name,
}))

const FALLBACK_ZONE_NAME = 'Mountain Time (US & Canada)'

/**
 * Converts a stored time zone, which may be an IANA id, to a name that phones and voicemail boxes use. Returns Mountain
 * Time for a zone that they don't support.
 */
export function toPhoneTimeZoneName(stored: string | null | undefined): string {
  const zone = stored?.trim() ?? ''
  const names = TIME_ZONE_OPTIONS.map(({ value }) => value)
  if (names.includes(zone)) return zone
  const id = getCanonicalTimeZoneId(zone)
  return names.find(name => id !== undefined && getCanonicalTimeZoneId(name) === id) ?? FALLBACK_ZONE_NAME
}

/** Returns the canonical id of a time zone, which may have several ids. */
function getCanonicalTimeZoneId(zone: string): string | undefined {
  const timeZone = toIanaTimeZone(zone)
  return timeZone && new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone
}

/** The time zones of the supported countries, from west to east. Used unless the service has returned its own list. */
export const INITIAL_TIME_ZONES: { iana_time_zone: string; label: string }[] = [
  ['America/Adak', 'Hawaii-Aleutian Time (Adak)'],
  ['Pacific/Honolulu', 'Hawaii Time (Honolulu)'],
  ['America/Anchorage', 'Alaska Time (Anchorage)'],
  ['America/Juneau', 'Alaska Time (Juneau)'],
  ['America/Nome', 'Alaska Time (Nome)'],
  ['America/Sitka', 'Alaska Time (Sitka)'],
  ['America/Yakutat', 'Alaska Time (Yakutat)'],
  ['America/Los_Angeles', 'Pacific Time (Los Angeles)'],
  ['America/Vancouver', 'Pacific Time (Vancouver)'],
  ['America/Whitehorse', 'Yukon Time (Whitehorse)'],
  ['America/Boise', 'Mountain Time (Boise)'],
  ['America/Dawson_Creek', 'Mountain Time (Dawson Creek)'],
  ['America/Denver', 'Mountain Time (Denver)'],
  ['America/Edmonton', 'Mountain Time (Edmonton)'],
  ['America/Inuvik', 'Mountain Time (Inuvik)'],
  ['America/Phoenix', 'Mountain Time (Phoenix)'],
  ['America/Chicago', 'Central Time (Chicago)'],
  ['America/Indiana/Knox', 'Central Time (Knox, Indiana)'],
  ['America/Menominee', 'Central Time (Menominee)'],
  ['America/North_Dakota/Center', 'Central Time (Center, North Dakota)'],
  ['America/Regina', 'Central Time (Regina)'],
  ['America/Winnipeg', 'Central Time (Winnipeg)'],
  ['America/Detroit', 'Eastern Time (Detroit)'],
  ['America/Indiana/Indianapolis', 'Eastern Time (Indianapolis)'],
  ['America/Iqaluit', 'Eastern Time (Iqaluit)'],
  ['America/Kentucky/Louisville', 'Eastern Time (Louisville)'],
  ['America/New_York', 'Eastern Time (New York)'],
  ['America/Toronto', 'Eastern Time (Toronto)'],
  ['America/Halifax', 'Atlantic Time (Halifax)'],
  ['America/Moncton', 'Atlantic Time (Moncton)'],
  ['America/Puerto_Rico', 'Atlantic Time (Puerto Rico)'],
  ['America/St_Johns', "Newfoundland Time (St. John's)"],
  ['Europe/London', 'Greenwich Mean Time (London)'],
].map(([iana_time_zone = '', label = '']) => ({ iana_time_zone, label }))
