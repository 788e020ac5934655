/** Of the body of a text message, in characters. @public */
export const MESSAGE_TEXT_MAX_LENGTH = 1000

const LOCAL_PART = /(?:[^\s<>()[\]\\.,;:@"]+(?:\.[^\s<>()[\]\\.,;:@"]+)*|"[^"]+")/
const DOMAIN = /(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})/
const EMAIL = new RegExp(`^${LOCAL_PART.source}@${DOMAIN.source}$`)

/** People sign in with a user name or an e-mail address: a text without "@" passes as a name. */
export function isValidEmail(text: string): boolean {
  return !text.includes('@') || EMAIL.test(text.toLowerCase())
}

/** "SMITH FAMILY" reads "Smith Family"; short capitals such as "NY" and titles such as "DR." stay. */
export function toTitleCase(text: string): string {
  return text
    .split(' ')
    .map(word => (isAbbreviation(word) ? word : word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()))
    .join(' ')
}

function isAbbreviation(word: string): boolean {
  return (word.length < 4 && word === word.toUpperCase()) || (word.length <= 4 && word.endsWith('.'))
}

/** Every run of white space as one blank, none at the ends. */
export function collapseWhitespace(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}
