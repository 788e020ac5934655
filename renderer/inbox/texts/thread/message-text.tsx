import Linkify from 'linkify-react'
import { isEmojiOnly, looksLikeTextArt } from './classify-text'
import styles from './message-text.module.css'

const LINK_OPTIONS = {
  target: '_blank',
  rel: 'noopener noreferrer',
  defaultProtocol: 'https',
  // Links in a text may only open web pages, since anyone can send one.
  validate: {
    email: false,
    url: (address: string) => !address.includes('://') || /^https?:/i.test(address),
  },
}

export function MessageTextBubble({ body, isOutbound }: { body: string; isOutbound: boolean }) {
  const variant = isEmojiOnly(body) ? 'emoji' : looksLikeTextArt(body) ? 'art' : undefined
  return (
    <div className={styles.bubble} data-variant={variant} data-outbound={isOutbound || undefined}>
      <Linkify options={LINK_OPTIONS}>{body}</Linkify>
    </div>
  )
}
