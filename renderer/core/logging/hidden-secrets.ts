// Addresses that open something by themselves, and those that name a caller: whoever reads a report must neither
// use the one nor know the other. An address may also stand in a parameter of another one, written in its signs.

const SLASH = '(?:/|%(?:25)*2F)'
const SECRET_PATH = new RegExp(
  `(${SLASH}(?:reset-password|secure-fax(?:es)?|securefax)${SLASH})[^\\s"'?#&\\\\]+`,
  'gi',
)
const SECRET_PARAMETER =
  /((?:[?&]|%(?:25)*(?:3F|26))(?:token|access|refresh|number|srch|search|[\w-]*signature)(?:=|%(?:25)*3D))[^\s"'&#\\]+/gi

export function hideSecrets(text: string): string {
  return text.replace(SECRET_PATH, '$1[Filtered]').replace(SECRET_PARAMETER, '$1[Filtered]')
}

/** The same for every text in a record. */
export function hideSecretsIn<Value extends object>(value: Value): Value {
  const text = JSON.stringify(value)
  const clean = hideSecrets(text)
  return clean === text ? value : JSON.parse(clean)
}
