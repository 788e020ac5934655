import { restoreCaretAfterFormatting } from '@/ui/fields/restore-caret'
import { getFormattedInput, SearchValue } from './search-value'

/** Returns the text that the user has just typed as a search. The field must then show its `label`. */
export function formatTypedSearch(input: HTMLInputElement): SearchValue {
  const { clean, formatted } = getFormattedInput(input.value)
  restoreCaretAfterFormatting(input, formatted)
  return SearchValue.fromValueAndLabel(clean, formatted)
}
