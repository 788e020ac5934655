const MIN_PIN = 1000
const PIN_COUNT = 9000
/** Random values from here on are discarded, because they would make lower PINs more likely. */
const RANDOM_VALUE_LIMIT = Math.floor(2 ** 32 / PIN_COUNT) * PIN_COUNT

/** Returns four random digits for a new mailbox or conference room. */
export function createRandomPin(): string {
  let randomValue: number | undefined
  do [randomValue] = crypto.getRandomValues(new Uint32Array(1))
  while (randomValue === undefined || randomValue >= RANDOM_VALUE_LIMIT)
  return String(MIN_PIN + (randomValue % PIN_COUNT))
}
