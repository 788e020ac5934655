import { announce } from '@/core/announcements/announcer'
import { appI18n } from '@/core/texts/app-i18n'

const MAX_BODY_LENGTH = 140

/** Announces a received message to screen readers, as an attachment if it has no text. */
export function announceReceivedTextToScreenReaders(sender: string, body: string | null | undefined): void {
  announce(
    appI18n.t('a11y.messages.newMessage', {
      replace: { sender, body: shorten(body?.trim() ?? '') || appI18n.t('a11y.messages.attachment') },
    }),
  )
}

function shorten(text: string): string {
  return text.length > MAX_BODY_LENGTH ? `${text.slice(0, MAX_BODY_LENGTH).trimEnd()}…` : text
}
