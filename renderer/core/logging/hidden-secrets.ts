// Addresses that open something by themselves: whoever reads a report must not be able to use them.

const SECRET_PATH = /(\/(?:reset-password|secure-fax(?:es)?|securefax)\/)[^\s"'?#\\]+/g
const SECRET_PARAMETER = /([?&](?:token|access|refresh)=)[^\s"'&#\\]+/g

export function hideSecrets(text: string): string {
  return text.replace(SECRET_PATH, '$1[Filtered]').replace(SECRET_PARAMETER, '$1[Filtered]')
}

/** The same for every text in a record. */
export function hideSecretsIn<Value extends object>(value: Value): Value {
  const text = JSON.stringify(value)
  const clean = hideSecrets(text)
  return clean === text ? value : JSON.parse(clean)
}
