import type { TFunction } from 'i18next'

/** How the gateway words what the form has texts of its own for. */
const PASSWORD_REQUIREMENTS_ERROR = 'password does not meet the requirements.'
const PASSWORD_WHITESPACE_ERROR = "password can't start or end with a space"

/** Why the gateway refused a password, a line each. */
export function describeRefusedPassword(t: TFunction, messages: string[]): string[] {
  const reasons = messages.map(message => {
    const text = message.trim()
    return text.toLowerCase() === PASSWORD_WHITESPACE_ERROR
      ? t('resetPassword.validation.noWhitespace')
      : text
  })
  return [
    t('resetPassword.validation.doesNotMeetRequirements'),
    ...reasons.filter(text => text && text.toLowerCase() !== PASSWORD_REQUIREMENTS_ERROR),
  ]
}
