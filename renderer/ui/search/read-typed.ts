import { keepCaret } from '../input/keep-caret'
import { getFormattedInput, SearchValue } from './search-value'

/** What somebody has just typed. The field is to show its label. */
export function readTyped(input: HTMLInputElement): SearchValue {
  const { clean, formatted } = getFormattedInput(input.value)
  keepCaret(input, formatted)
  return SearchValue.fromValueAndLabel(clean, formatted)
}
