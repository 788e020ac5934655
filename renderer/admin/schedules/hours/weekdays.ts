/** The weekdays in the order of the table. */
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
