/** Returns the North American phone number in a copied text, as formatted there, if the text contains nothing else. */
export function parseCopiedPhoneNumber(text: string): string | undefined {
  const withoutScheme = text.trim().replace(/^tel:/, '')
  return /^(\+\d{1,2}\s?)?\(?\d{3}\)?[\s.-]?\d{3}[\s.-]?\d{4}$/.test(withoutScheme)
    ? withoutScheme
    : undefined
}
