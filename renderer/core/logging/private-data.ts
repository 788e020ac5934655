// Removes private data from logs, crash reports, analytics and session recordings: URLs that give access to data, phone
// numbers, and labels, which contain names of patients.

/** Attributes with text that is displayed or read by screen readers. */
const LABEL_ATTRIBUTE_NAMES = ['aria-label', 'title', 'alt', 'placeholder']

/**
 * Attributes that are hidden in session recordings. `data-text` is a copy of the text in a `GrowingTextarea`. `src` can
 * be a signed URL, which opens a file without a sign-in.
 */
export const PRIVATE_ATTRIBUTE_NAMES = [...LABEL_ATTRIBUTE_NAMES, 'data-text', 'src']

const HIDDEN = '[Filtered]'

/** A quoted label in a selector, up to the next selector or the end of the text. */
const LABEL_IN_SELECTOR = new RegExp(
  `\\[(${LABEL_ATTRIBUTE_NAMES.join('|')})="[\\s\\S]*?"\\](?=\\[(?:type|name|title|alt|placeholder)=| > |$)`,
  'g',
)

/** Hides the labels in the selector of a clicked element. */
export function redactSelectorLabels(selector: string): string {
  return selector.replace(LABEL_IN_SELECTOR, `[$1="${HIDDEN}"]`)
}

/** Returns the value of an attribute for a session recording, without private data. */
export function redactPrivateDomAttribute(name: string, value: string): string {
  if (PRIVATE_ATTRIBUTE_NAMES.includes(name)) return HIDDEN
  return name === 'href' ? redactUrlSecrets(value) : value
}

// A URL can be a parameter of another URL. It is then encoded once or several times.
const SLASH = '(?:/|%(?:25)*2F)'
const SECRET_PATH = new RegExp(
  `(${SLASH}(?:reset-password|secure-fax(?:es)?|securefax)${SLASH})[^\\s"'?#&\\\\]+`,
  'gi',
)
const SECRET_PARAMETER =
  /((?:[?&]|%(?:25)*(?:3F|26))(?:token|access|refresh|number|srch|search|[\w-]*signature)(?:=|%(?:25)*3D))[^\s"'&#\\]+/gi

/** Hides tokens, signatures, phone numbers and searches in the URLs of a text. */
export function redactUrlSecrets(text: string): string {
  return text.replace(SECRET_PATH, `$1${HIDDEN}`).replace(SECRET_PARAMETER, `$1${HIDDEN}`)
}

/** Returns the object without secrets in the URLs of its texts, at any depth. Returns a copy if it had any. */
export function redactUrlSecretsInObject<Value extends object>(value: Value): Value {
  const text = JSON.stringify(value)
  const clean = redactUrlSecrets(text)
  return clean === text ? value : JSON.parse(clean)
}

/** Hides possible phone numbers, but keeps dates and IP addresses. */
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
