/** Returns the typed text without markup tags. */
export function readSnippetFieldWithoutMarkup(field: HTMLTextAreaElement): string {
  const { value, selectionStart } = field
  const body = removeTags(value)
  if (body !== value) {
    const caret = removeTags(value.slice(0, selectionStart)).length
    // Runs after the shorter text was set, which moves the caret to the end.
    queueMicrotask(() => field.setSelectionRange(caret, caret))
  }
  return body
}

function removeTags(text: string): string {
  return text.replace(/<\/?[a-z][^<>]*>|<!--.*?-->/gis, '')
}
