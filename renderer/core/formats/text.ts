/** Of the body of a text message, in characters. */
export const MESSAGE_TEXT_MAX_LENGTH = 1000

export function isTooLong(message: string): boolean {
  return message.length > MESSAGE_TEXT_MAX_LENGTH
}

const LOCAL_PART = /(?:[^\s<>()[\]\\.,;:@"]+(?:\.[^\s<>()[\]\\.,;:@"]+)*|"[^"]+")/
const DOMAIN = /(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})/
const EMAIL = new RegExp(`^${LOCAL_PART.source}@${DOMAIN.source}$`)

/** People sign in with a user name or an e-mail address: a text without "@" passes as a name. */
export function isValidEmail(text: string): boolean {
  return !text.includes('@') || EMAIL.test(text.toLowerCase())
}

/** Only an address: unlike a sign-in, a mail needs one. */
export function isEmailAddress(text: string): boolean {
  return text.includes('@') && isValidEmail(text)
}

/** "SMITH FAMILY" reads "Smith Family"; short capitals such as "NY" and titles such as "DR." stay. */
export function toTitleCase(text: string): string {
  return text
    .split(' ')
    .map(word => (isAbbreviation(word) ? word : word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()))
    .join(' ')
}

/** "home" reads "Home", and "van der Hulst" "Van Der Hulst": capitals inside a word stay. */
export function capitalizeText(text: string): string {
  return text.replace(/(^|\s)(\S)/gu, (_match, space: string, letter: string) => space + letter.toUpperCase())
}

function isAbbreviation(word: string): boolean {
  return (word.length < 4 && word === word.toUpperCase()) || (word.length <= 4 && word.endsWith('.'))
}

/** Every run of white space as one blank, none at the ends. */
export function collapseWhitespace(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}

/** For a search that minds neither case nor accents: "José" is found by "jose". */
export function foldText(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
}
