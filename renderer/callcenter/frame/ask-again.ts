import { announce } from '@/core/page/announcer'

/**
 * For the button of a notice. Another failure is spoken, as the notice reads as before; with an answer the notice goes,
 * and the keyboard goes on from the page. `ask` resolves to whether there was one.
 */
export async function askAgain(ask: () => Promise<boolean>, message: string): Promise<void> {
  const button = document.activeElement
  const page = button?.closest('main')
  if (!(await ask())) announce(message, 'assertive')
  else if ([button, document.body].includes(document.activeElement)) page?.focus()
}
