/** The maximum length of a text message, in characters. */
export const MESSAGE_TEXT_MAX_LENGTH = 1000

export function isTextMessageTooLong(message: string): boolean {
  return message.length > MESSAGE_TEXT_MAX_LENGTH
}

const LOCAL_PART = /(?:[^\s<>()[\]\\.,;:@"]+(?:\.[^\s<>()[\]\\.,;:@"]+)*|"[^"]+")/
const DOMAIN = /(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})/
const EMAIL = new RegExp(`^${LOCAL_PART.source}@${DOMAIN.source}$`)

/** Returns whether the text is a valid login. Text without "@" is valid, because it can be a user name. */
export function isValidEmail(text: string): boolean {
  return !text.includes('@') || EMAIL.test(text.toLowerCase())
}

/** Returns whether the text is an e-mail address. */
export function isEmailAddress(text: string): boolean {
  return text.includes('@') && isValidEmail(text)
}

/** Converts "SMITH FAMILY" to "Smith Family". Keeps abbreviations such as "NY" and "DR." */
export function toTitleCase(text: string): string {
  return text
    .split(' ')
    .map(word => (isAbbreviation(word) ? word : word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()))
    .join(' ')
}

/** Capitalizes the first letter of each word and keeps the others: "van der Hulst" becomes "Van Der Hulst". */
export function capitalizeText(text: string): string {
  return text.replace(/(^|\s)(\S)/gu, (_match, space: string, letter: string) => space + letter.toUpperCase())
}

function isAbbreviation(word: string): boolean {
  return (word.length < 4 && word === word.toUpperCase()) || (word.length <= 4 && word.endsWith('.'))
}

/** Replaces each run of white space with a single space, and trims the text. */
export function collapseWhitespace(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}

/** Removes case and accents for a search, so that "jose" finds "José". */
export function normalizeForSearch(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
}
