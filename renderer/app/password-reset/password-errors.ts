import type { TFunction } from 'i18next'

/** Messages of the gateway, in lower case, that the form replaces by its own texts. */
const PASSWORD_REQUIREMENTS_ERROR = 'password does not meet the requirements.'
const PASSWORD_WHITESPACE_ERROR = "password can't start or end with a space"

/** Returns the lines to show for a password that the gateway rejected: a general message, then the reasons. */
export function formatPasswordErrors(t: TFunction, messages: string[]): string[] {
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
