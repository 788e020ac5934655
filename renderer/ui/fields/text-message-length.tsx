import { isTextMessageTooLong, MESSAGE_TEXT_MAX_LENGTH } from '@/core/formats/text'
import styles from './text-message-length.module.css'

/** Shows the length of a text message beside the greatest permitted length. */
export function TextMessageLengthCounter({ text }: { text: string }) {
  return (
    <div className={styles.length} data-too-long={isTextMessageTooLong(text) || undefined}>
      {text.length} / {MESSAGE_TEXT_MAX_LENGTH}
    </div>
  )
}
