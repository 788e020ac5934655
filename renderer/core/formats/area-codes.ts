/** Area codes of special services and premium-rate numbers, which can't be the local area code of a line. */
export const INVALID_LOCAL_AREA_CODES = [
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
