// The context menu of the pages.
import {
  type ContextMenuParams,
  clipboard,
  Menu,
  type MenuItemConstructorOptions,
  type WebContents,
} from 'electron'
import { isDebugMode } from './installation'

export function enableContextMenu(page: WebContents): void {
  page.on('context-menu', (_event, params) => {
    const items = composeItems(page, params)
    if (items.length > 0) Menu.buildFromTemplate(items).popup()
  })
}

function composeItems(page: WebContents, params: ContextMenuParams): MenuItemConstructorOptions[] {
  const { selectionText, isEditable, editFlags, linkURL, mediaType, srcURL, x, y } = params
  const hasText = selectionText.trim() !== ''
  const groups: MenuItemConstructorOptions[][] = [
    composeSpelling(page, params),
    [
      { role: 'cut', visible: isEditable, enabled: editFlags.canCut && hasText },
      { role: 'copy', visible: isEditable || hasText, enabled: editFlags.canCopy && hasText },
      { role: 'paste', visible: isEditable, enabled: editFlags.canPaste },
    ],
    [{ label: 'Save Image As…', visible: mediaType === 'image', click: () => page.downloadURL(srcURL) }],
    [{ label: 'Copy Link', visible: linkURL !== '', click: () => clipboard.writeText(linkURL) }],
    [{ label: 'Inspect Element', visible: isDebugMode, click: () => page.inspectElement(x, y) }],
  ]
  return groups
    .map(items => items.filter(({ visible }) => visible !== false))
    .filter(items => items.length > 0)
    .flatMap((items, index) => (index > 0 ? [{ type: 'separator' as const }, ...items] : items))
}

function composeSpelling(
  page: WebContents,
  { misspelledWord, dictionarySuggestions }: ContextMenuParams,
): MenuItemConstructorOptions[] {
  if (!misspelledWord) return []
  return [
    ...dictionarySuggestions.map(word => ({ label: word, click: () => page.replaceMisspelling(word) })),
    {
      label: 'Learn Spelling',
      click: () => void page.session.addWordToSpellCheckerDictionary(misspelledWord),
    },
  ]
}
