import { isEmailAddress } from '@/core/formats/text'

/** Returns whether the text consists of email addresses that are separated by commas. */
export function isEmailList(text: string): boolean {
  return text.split(',').every(isEmailAddress)
}
