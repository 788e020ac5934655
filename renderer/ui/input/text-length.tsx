import { isTooLong, MESSAGE_TEXT_MAX_LENGTH } from '@/core/formats/text'
import styles from './text-length.module.css'

/** How much of a text message is used up. */
export function TextLength({ text }: { text: string }) {
  return (
    <div className={styles.length} data-too-long={isTooLong(text) || undefined}>
      {text.length} / {MESSAGE_TEXT_MAX_LENGTH}
    </div>
  )
}
