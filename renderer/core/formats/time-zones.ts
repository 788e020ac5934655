/** The names under which older versions stored a time zone. */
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

/** What clocks know a stored zone by; nothing for one that no clock knows. */
export function toIanaTimeZone(zone: string): string | undefined {
  const id = ZONE_NAME_TO_IANA.get(zone) ?? zone
  try {
    new Intl.DateTimeFormat('en', { timeZone: id })
    return id
  } catch {
    return undefined
  }
}
