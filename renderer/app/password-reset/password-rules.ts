/**
 * Checks a new password against four independent rules, one flag each; an empty password meets
 * only the rule about spaces, and the caller combines the flags.
 */
const MIN_LENGTH = 15

interface PasswordRules {
  minLength: boolean
  noWhitespace: boolean
  notNumeric: boolean
  passwordsMatch: boolean
}

/** Returns which rules a new password meets. */
export function checkNewPasswordRules(password: string, confirmation: string): PasswordRules {
  return {
    minLength: password.length >= MIN_LENGTH,
    noWhitespace: password === password.trim(),
    notNumeric: password !== '' && !/^[0-9]+$/.test(password),
    passwordsMatch: password !== '' && password === confirmation,
  }
}
