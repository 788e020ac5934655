import Linkify from 'linkify-react'
import { isEmojiOnly, looksLikeTextArt } from './classify-text'
import styles from './message-text.module.css'

const LINKS = {
  target: '_blank',
  rel: 'noopener noreferrer',
  defaultProtocol: 'https',
  // Links in a text may only open web pages, since anyone can send one.
  validate: {
    email: false,
    url: (address: string) => !address.includes('://') || /^https?:/i.test(address),
  },
}

export function MessageText({ body, isOutbound }: { body: string; isOutbound: boolean }) {
  const look = isEmojiOnly(body) ? 'emoji' : looksLikeTextArt(body) ? 'art' : undefined
  return (
    <div className={styles.bubble} data-look={look} data-outbound={isOutbound || undefined}>
      <Linkify options={LINKS}>{body}</Linkify>
    </div>
  )
}
