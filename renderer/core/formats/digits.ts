/** Returns the text with the digits of every script, and full-width signs, as ASCII: "२０＋" becomes "20+". */
export function toAsciiDigits(text: string): string {
  return text.normalize('NFKC').replace(/(?!\d)\p{Nd}/gu, getDigitValue)
}

function getDigitValue(digit: string): string {
  const codePoint = digit.codePointAt(0) ?? 0
  // Unicode lists the ten digits of a script in a row, beginning with its zero.
  let zero = codePoint
  while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1))) zero -= 1
  return String(codePoint - zero)
}
