/** The last parts of the translation keys for each weekday. Index 0 is Sunday. */
export const WEEKDAY_TEXT_KEYS = [
  { table: 'sunday', short: 'sun' },
  { table: 'monday', short: 'mon' },
  { table: 'tuesday', short: 'tue' },
  { table: 'wednesday', short: 'wed' },
  { table: 'thursday', short: 'thu' },
  { table: 'friday', short: 'fri' },
  { table: 'saturday', short: 'sat' },
] as const

export const QUARTER = 15
