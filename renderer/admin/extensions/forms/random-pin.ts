const LOWEST = 1000
const COUNT = 9000
/** Random values from here on are discarded, because they would make lower PINs more likely. */
const FAIR_DRAWS = Math.floor(2 ** 32 / COUNT) * COUNT

/** Returns four random digits for a new mailbox or conference room. */
export function createRandomPin(): string {
  let draw: number | undefined
  do [draw] = crypto.getRandomValues(new Uint32Array(1))
  while (draw === undefined || draw >= FAIR_DRAWS)
  return String(LOWEST + (draw % COUNT))
}
