import { announce } from '@/core/announcements/announcer'

/**
 * Repeats a failed request from the button of a notice. `retry` resolves to whether it succeeded. Another failure is
 * announced, because the notice looks the same as before. After a success the notice disappears with its button, so
 * focus moves to the page.
 */
export async function retryFromErrorNotice(retry: () => Promise<boolean>, message: string): Promise<void> {
  const button = document.activeElement
  const page = button?.closest('main')
  if (!(await retry())) announce(message, 'assertive')
  else if ([button, document.body].includes(document.activeElement)) page?.focus()
}
