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

/** Returns the options, with the selected time zone as the first one if it isn't among them. */
export function getTimeZoneOptions(selected: string): typeof TIME_ZONE_OPTIONS {
  const isListed = TIME_ZONE_OPTIONS.some(({ value }) => value === selected)
  return isListed ? TIME_ZONE_OPTIONS : [{ value: selected, content: selected }, ...TIME_ZONE_OPTIONS]
}

const FALLBACK_ZONE_NAME = 'Mountain Time (US & Canada)'
/** Results of `toPhoneTimeZoneName`, which would slow down a form that calls it after each key. */
const phoneZoneNames = new Map<string, string>()

/**
 * Converts a stored time zone, which may be an IANA id, to the name that phones and voicemail boxes use. If they don't
 * support the zone, returns the one with the most similar clock, or Mountain Time for a missing or unknown zone.
 */
export function toPhoneTimeZoneName(stored: string | null | undefined): string {
  const zone = stored?.trim() ?? ''
  const name = phoneZoneNames.get(zone) ?? findPhoneTimeZoneName(zone)
  phoneZoneNames.set(zone, name)
  return name
}

function findPhoneTimeZoneName(zone: string): string {
  const names = TIME_ZONE_OPTIONS.map(({ value }) => value)
  if (names.includes(zone)) return zone
  const clock = readClock(zone)
  if (!clock) return FALLBACK_ZONE_NAME
  const differences = names.map(name => {
    const { id, winter, summer } = readClock(name) ?? { id: '', winter: Infinity, summer: Infinity }
    // Precedes other zones with the same offsets.
    return id === clock.id ? -1 : Math.abs(winter - clock.winter) + Math.abs(summer - clock.summer)
  })
  return names[differences.indexOf(Math.min(...differences))] ?? FALLBACK_ZONE_NAME
}

/** Returns the canonical id of a time zone, which may have several, and its offsets in January and July in minutes. */
function readClock(zone: string) {
  const timeZone = toIanaTimeZone(zone)
  if (!timeZone) return undefined
  const format = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' })
  const year = new Date().getFullYear()
  const getOffset = (month: number): number => {
    const [, sign = '', hours = 0, minutes = 0] =
      /GMT([+-])(\d+):(\d+)/.exec(format.format(Date.UTC(year, month))) ?? []
    return Number(`${sign}${Number(hours) * 60 + Number(minutes)}`)
  }
  return { id: format.resolvedOptions().timeZone, winter: getOffset(0), summer: getOffset(6) }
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
