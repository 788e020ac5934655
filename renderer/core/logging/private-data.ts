// What must not leave the machine in logs, crash reports, analytics or recorded sessions: links that give access to
// something, phone numbers, and labels, which name patients.

/** Attributes with texts that a screen shows or a screen reader speaks. */
const LABEL_ATTRIBUTES = ['aria-label', 'title', 'alt', 'placeholder']

/** Growing text fields have their text in `data-text` as well. */
export const PRIVATE_ATTRIBUTES = [...LABEL_ATTRIBUTES, 'data-text']

const HIDDEN = '[Filtered]'

/** A quoted label in a selector, up to the next selector or the end of the text. */
const LABEL_IN_SELECTOR = new RegExp(
  `\\[(${LABEL_ATTRIBUTES.join('|')})="[\\s\\S]*?"\\](?=\\[(?:type|name|title|alt|placeholder)=| > |$)`,
  'g',
)

/** Hides the labels in the selector of a clicked element. */
export function hideLabels(selector: string): string {
  return selector.replace(LABEL_IN_SELECTOR, `[$1="${HIDDEN}"]`)
}

/** Returns what a recorded session may contain of an attribute. */
export function hidePrivateAttribute(name: string, value: string): string {
  if (PRIVATE_ATTRIBUTES.includes(name)) return HIDDEN
  return name === 'href' ? hideSecrets(value) : value
}

// An address may be a parameter of another one, and is then encoded once or several times.
const SLASH = '(?:/|%(?:25)*2F)'
const SECRET_PATH = new RegExp(
  `(${SLASH}(?:reset-password|secure-fax(?:es)?|securefax)${SLASH})[^\\s"'?#&\\\\]+`,
  'gi',
)
const SECRET_PARAMETER =
  /((?:[?&]|%(?:25)*(?:3F|26))(?:token|access|refresh|number|srch|search|[\w-]*signature)(?:=|%(?:25)*3D))[^\s"'&#\\]+/gi

/** Hides what gives access or names a caller in the addresses of a text. */
export function hideSecrets(text: string): string {
  return text.replace(SECRET_PATH, `$1${HIDDEN}`).replace(SECRET_PARAMETER, `$1${HIDDEN}`)
}

/** Hides the secrets in every text of a record. */
export function hideSecretsIn<Value extends object>(value: Value): Value {
  const text = JSON.stringify(value)
  const clean = hideSecrets(text)
  return clean === text ? value : JSON.parse(clean)
}

/** Hides possible phone numbers. Dates and network addresses stay readable. */
export function maskDigitRuns(text: string): string {
  return text.replace(/\+?\(?\d[\d\s().-]{5,}\d/g, run => {
    let masked = ''
    let pending = ''
    for (const piece of run.split(/(\s+|[()])/)) {
      if (isDate(piece) || isNetworkAddress(piece)) {
        masked += maskNumber(pending) + piece
        pending = ''
      } else pending += piece
    }
    return masked + maskNumber(pending)
  })
}

function maskNumber(text: string): string {
  const isLongEnough = text.replace(/\D/g, '').length >= 7
  return isLongEnough ? text.replace(/\+?\(?\d(?:[\d\s().-]*\d)?/, '[digits]') : text
}

function isDate(text: string): boolean {
  return /^\d{4}-\d{2}-\d{2}$/.test(text)
}

function isNetworkAddress(text: string): boolean {
  return /^\d{1,3}(?:\.\d{1,3}){3}$/.test(text)
}
