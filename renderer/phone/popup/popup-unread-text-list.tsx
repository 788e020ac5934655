import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { usePopupCallActions } from '@/core/desktop/popup-call-actions'
import { removeQueuedText, removeQueuedTextsFrom } from '@/core/desktop/popup-text-queue'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { StorageKey } from '@/core/storage/storage-keys'
import { useStoredObjectField } from '@/core/storage/stored-object-field'
import { parseStoredBoolean } from '@/core/storage/stored-value-parsers'
import { Switch } from '@/ui/fields/switch'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import type { QueuedText } from '../../../bridge/queued-text'
import styles from './popup-unread-text-list.module.css'
import { PopupUnreadTextRow } from './popup-unread-text-row'

/** Shows the texts, of which at most one is expanded: initially the first one. A single text is always expanded. */
export function PopupUnreadTextList({ texts }: { texts: readonly QueuedText[] }) {
  const { t } = useTranslation()
  const { focusMainWindow } = usePopupCallActions()
  const [, setTexts] = useSharedVariable('MessageQueue', [])
  const [isPrivate, setIsPrivate] = useStoredObjectField({
    storageKey: StorageKey.PopupSettings,
    keyInObject: 'textPrivacy',
    initialValue: true,
    parse: parseStoredBoolean,
  })
  const [openId, setOpenId] = useState(texts[0]?._id)
  const single = texts.length === 1 ? texts[0]?._id : undefined
  if (single && single !== openId) setOpenId(single)

  /** Opens the thread in the main window, which marks it as read. All texts from this number leave the popup. */
  const open = ({ _id, id, external_phone_number: number, isExample }: QueuedText) => {
    setTexts(queue => (number ? removeQueuedTextsFrom(queue, number) : removeQueuedText(queue, _id)))
    if (isExample) focusMainWindow()
    else focusMainWindow('open-messages', { threadId: id })
  }
  return (
    <>
      <Switch
        id="message-privacy-toggle"
        size="sm"
        className={styles.privacy}
        checked={isPrivate}
        onCheckedChange={setIsPrivate}
      >
        {t('popup.messages.privacy')}
      </Switch>
      <ul ref={watchTexts} className={styles.texts}>
        {texts.map(text => (
          <PopupUnreadTextRow
            key={text._id}
            text={text}
            isPrivate={isPrivate}
            isOpen={text._id === openId}
            onToggle={single ? undefined : () => setOpenId(text._id === openId ? undefined : text._id)}
            onDismiss={() => setTexts(queue => removeQueuedText(queue, text._id))}
            onOpen={() => open(text)}
          />
        ))}
      </ul>
    </>
  )
}

function watchTexts(texts: HTMLUListElement) {
  return moveFocusOnRemoval(texts, () =>
    document.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]'),
  )
}
