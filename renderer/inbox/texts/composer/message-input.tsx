import { Hash, Paperclip, SendHorizontal } from 'lucide-react'
import { type KeyboardEvent, useId, useLayoutEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { isTextMessageTooLong } from '@/core/formats/text'
import { useClickOutside } from '@/core/page/outside-press'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { isInputMethodKey } from '@/ui/fields/enter-key'
import { GrowingTextarea } from '@/ui/fields/growing-textarea'
import { TextMessageLengthCounter } from '@/ui/fields/text-message-length'
import { useActiveMenuRow } from '@/ui/menu/active-menu-row'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { getMenuRowId } from '@/ui/menu/menu-row-list'
import { AttachmentPreview } from './attachment-preview'
import { EmojiButton } from './emoji-button'
import styles from './message-input.module.css'
import type { SelectedAttachmentState } from './selected-attachment'
import { SnippetPicker } from './snippet-picker'
import { useSnippets } from './use-snippets'

interface MessageInputProps {
  text: string
  onChange: (text: string) => void
  attachment: SelectedAttachmentState
  label: string
  placeholder?: string
  minRows?: number
  autoFocus?: boolean
  /**
   * Called by Enter and the send button if there is something to send. Without it, there is no button and Enter starts a
   * new line.
   */
  onSend?: () => void
  /** Called with the written text before the settings of the snippets open in place of the current page. */
  onLeave?: (text: string) => void
}

/** The field for a text message, with buttons for a file, snippets and emojis. */
export function MessageInput({
  text,
  onChange,
  attachment,
  label,
  placeholder,
  minRows,
  autoFocus,
  onSend,
  onLeave,
}: MessageInputProps) {
  const { t } = useTranslation()
  const listId = useId()
  const field = useRef<HTMLTextAreaElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const settings = useRef<HTMLButtonElement>(null)
  const snippets = useSnippets({ text, onChange, field, onLeave })
  const rows = snippets.snippets.map(({ id, name, body }) => ({
    key: String(id),
    content: <MenuListItem primaryText={name} secondaryText={body} secondaryTextClamp={1} />,
  }))
  const active = useActiveMenuRow({
    rows,
    onSelect: snippets.selectSnippet,
    input: text,
    fallbackIndex: snippets.matchIndex,
  })
  useClickOutside(snippets.isOpen ? [box] : [], snippets.close)

  // The user continues a draft at its end.
  useLayoutEffect(() => {
    const end = field.current?.value.length ?? 0
    field.current?.setSelectionRange(end, end)
  }, [])

  const { file } = attachment
  // If a call rings, the user may press Space and Enter to answer it while the focus is in the empty field.
  const canSend = text.trim() !== '' || file !== undefined
  const hadFile = useRef(file !== undefined)
  // The button that attached or removed the file was unmounted, so the focus would be lost.
  useLayoutEffect(() => {
    if (hadFile.current !== (file !== undefined)) field.current?.focus()
    hadFile.current = file !== undefined
  }, [file])

  const handleSnippetKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') {
      event.preventDefault()
      snippets.close()
    } else if (event.key === 'Tab') {
      if (event.shiftKey || active.index < 0) return
      event.preventDefault()
      snippets.selectSnippet(active.index)
    } else if (event.key === 'ArrowUp' && active.index <= 0) {
      event.preventDefault()
      settings.current?.focus()
    } else if (event.key === 'Enter' && active.index < 0) {
      // The typed word matches no snippet. The next Enter sends the text as it is.
      event.preventDefault()
      snippets.close()
    } else if (['ArrowDown', 'ArrowUp', 'Enter'].includes(event.key)) active.onKeyDown(event)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // An input method that is composing a character, for example in Korean, handles the key itself.
    if (isInputMethodKey(event)) return
    if (snippets.handlesKeys) handleSnippetKey(event)
    else if (onSend && event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault()
      // The first press of a key that is held down may have inserted a snippet or an emoji.
      if (canSend && !event.repeat) onSend()
    }
  }
  const sendButton = onSend && (
    <IconButton
      className={styles.send}
      actionIcon={SendHorizontal}
      size="sm"
      tooltipText={t('messageInput.sendText')}
      disabled={!canSend}
      onClick={onSend}
    />
  )
  return (
    <div ref={box} className={styles.input}>
      {snippets.isShown && (
        <SnippetPicker
          listId={listId}
          rows={rows}
          active={active}
          isError={snippets.isError}
          onSelect={snippets.selectSnippet}
          onOpenSettings={snippets.openSettings}
          settingsRef={settings}
          onSettingsKeyDown={event => {
            if (event.key !== 'ArrowDown' && event.key !== 'Escape') return
            event.preventDefault()
            field.current?.focus()
            if (event.key === 'Escape') snippets.close()
          }}
        />
      )}
      <div
        className={styles.box}
        data-too-long={isTextMessageTooLong(text) || undefined}
        data-under-list={snippets.isShown || undefined}
      >
        <GrowingTextarea
          ref={field}
          autoFocus={autoFocus}
          aria-label={label}
          placeholder={placeholder ?? t('messageInput.inputPlaceholder')}
          {...(minRows && { minRows })}
          value={text}
          onChange={({ target }) => {
            active.clear()
            snippets.handleTextChange(target.value, target.selectionStart)
            onChange(target.value)
          }}
          onKeyDown={onKeyDown}
          {...(snippets.isShown && {
            'aria-controls': listId,
            'aria-activedescendant': getMenuRowId(listId, active.index),
          })}
        />
        <input {...attachment.getInputProps()} />
        <div className={styles.buttons}>
          {file ? (
            <AttachmentPreview file={file} onRemove={attachment.remove} />
          ) : (
            <>
              <IconButton
                actionIcon={Paperclip}
                variant={IconButtonVariant.Default_100}
                size="sm"
                tooltipText={t('messageInput.attachMedia')}
                isActive={attachment.isFileDialogOpen}
                onClick={attachment.openFileDialog}
              />
              <IconButton
                actionIcon={Hash}
                variant={IconButtonVariant.Default_100}
                size="sm"
                tooltipText={t('messageInput.addSnippet')}
                aria-haspopup="listbox"
                aria-expanded={snippets.isOpen}
                onClick={snippets.toggle}
              />
              <EmojiButton
                onSelect={emoji => {
                  onChange(text + emoji)
                  field.current?.focus()
                }}
              />
            </>
          )}
          {sendButton}
        </div>
      </div>
      <TextMessageLengthCounter text={text} />
    </div>
  )
}
