/** An address of this machine alone that no other run has: every PBX listens at the same port. */
export function pickLoopbackAddress(): string {
  const part = () => 1 + Math.floor(Math.random() * 254)
  return `127.${part()}.${part()}.${part()}`
}
