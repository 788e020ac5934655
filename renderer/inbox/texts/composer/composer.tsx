import { useTranslation } from 'react-i18next'
import { useMessageDraft } from '../message-drafts'
import { sendText } from '../unsent-texts'
import styles from './composer.module.css'
import { MessageInput } from './message-input'
import type { SelectedAttachmentState } from './selected-attachment'

interface ComposerProps {
  pbxId: number
  threadId: number
  contactName: string
  attachment: SelectedAttachmentState
}

/** Lets the user write the next text of a thread. Each thread has its own draft. */
export function Composer({ pbxId, threadId, contactName, attachment }: ComposerProps) {
  const { t } = useTranslation()
  const [text, setText] = useMessageDraft(threadId)
  const send = () => {
    const { file } = attachment
    setText('')
    attachment.remove()
    void sendText(pbxId, { threadId, contactName, body: text, file })
  }
  return (
    <div className={styles.composer}>
      <MessageInput
        autoFocus
        label={t('a11y.composer.labelWithName', { replace: { name: contactName } })}
        text={text}
        onChange={setText}
        attachment={attachment}
        onSend={send}
      />
    </div>
  )
}
