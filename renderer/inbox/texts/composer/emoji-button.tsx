import { Smile } from 'lucide-react'
import { type ComponentType, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Popup } from '@/ui/menu/popup'

type Picker = ComponentType<{ onSelect: (emoji: string) => void }>

/** Opens the emoji picker, which is loaded on first use. */
export function EmojiButton({ onSelect }: { onSelect: (emoji: string) => void }) {
  const { t } = useTranslation()
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [EmojiPicker, setEmojiPicker] = useState<Picker>()
  const toggle = async () => {
    setIsOpen(!isOpen)
    if (isOpen || EmojiPicker) return
    try {
      const loaded = await import('./emoji-picker')
      setEmojiPicker(() => loaded.EmojiPicker)
    } catch {
      setIsOpen(false)
      showErrorToast({ message: t('common.genericError') })
    }
  }
  return (
    <>
      <IconButton
        ref={button}
        actionIcon={Smile}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('messageInput.emojis')}
        tooltipDisabled={isOpen}
        isActive={isOpen}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={toggle}
      />
      {isOpen && EmojiPicker && (
        <Popup
          anchorRef={button}
          placement="bottom-right"
          width="max-content"
          sharesKeys
          onClose={reason => {
            setIsOpen(false)
            if (reason === 'escape') button.current?.focus()
          }}
        >
          <EmojiPicker
            onSelect={emoji => {
              setIsOpen(false)
              onSelect(emoji)
            }}
          />
        </Popup>
      )}
    </>
  )
}
