/** The North American number that a copied text consists of, as it is written there. */
export function findPhoneNumber(text: string): string | undefined {
  const bare = text.trim().replace(/^tel:/, '')
  return /^(\+\d{1,2}\s?)?\(?\d{3}\)?[\s.-]?\d{3}[\s.-]?\d{4}$/.test(bare) ? bare : undefined
}
