/**
 * Converts digits of all scripts and full-width characters to ASCII: "२０＋" becomes "20+". Removes invisible characters
 * and footnote marks, because "²" isn't a digit of the number before it.
 */
export function toAsciiDigits(text: string): string {
  const plainText = text.replace(/[\p{Cf}\p{No}]/gu, '').normalize('NFKC')
  return plainText.replace(/(?!\d)\p{Nd}/gu, getDigitValue)
}

function getDigitValue(digit: string): string {
  const codePoint = digit.codePointAt(0) ?? 0
  // In Unicode, the ten digits of a script are consecutive and start with zero.
  let zero = codePoint
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero -= 1
  return String(codePoint - zero)
}
