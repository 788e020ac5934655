/** Sunday first, as the table lists them. */
export const DAYS = [
  { table: 'sunday', short: 'sun' },
  { table: 'monday', short: 'mon' },
  { table: 'tuesday', short: 'tue' },
  { table: 'wednesday', short: 'wed' },
  { table: 'thursday', short: 'thu' },
  { table: 'friday', short: 'fri' },
  { table: 'saturday', short: 'sat' },
] as const

export const QUARTER = 15
