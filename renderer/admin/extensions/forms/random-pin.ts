const LOWEST = 1000
const COUNT = 9000
/** The draws above it would favour the lower numbers. */
const FAIR_DRAWS = Math.floor(2 ** 32 / COUNT) * COUNT

/** Four digits that nobody can guess, for a new mailbox or conference. */
export function drawPin(): string {
  let draw: number | undefined
  do [draw] = crypto.getRandomValues(new Uint32Array(1))
  while (draw === undefined || draw >= FAIR_DRAWS)
  return String(LOWEST + (draw % COUNT))
}
