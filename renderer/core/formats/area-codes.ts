/** Those of services, and of calls that cost more: nobody calls from there. */
export const BLOCKED_AREA_CODES = [
  '211',
  '311',
  '411',
  '511',
  '611',
  '711',
  '811',
  '911',
  '555',
  '900',
  '976',
]
