/** Returns a random loopback address. All PBXs use the same port, so each run needs its own address. */
export function getRandomLoopbackAddress(): string {
  const part = () => 1 + Math.floor(Math.random() * 254)
  return `127.${part()}.${part()}.${part()}`
}
