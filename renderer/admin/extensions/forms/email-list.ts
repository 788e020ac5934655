import { isEmailAddress } from '@/core/formats/text'

/** Addresses with commas between them, and nothing else. */
export function isEmailList(text: string): boolean {
  return text.split(',').every(isEmailAddress)
}
