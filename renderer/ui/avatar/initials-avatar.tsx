import styles from './initials-avatar.module.css'

interface InitialsAvatarProps {
  firstName?: string | undefined
  lastName?: string | undefined
  size?: 'sm' | 'lg'
}

/** Shows a person's initials. Screen readers skip them, so the full name must be shown beside the avatar. */
export function InitialsAvatar({ firstName = '', lastName = '', size = 'lg' }: InitialsAvatarProps) {
  const familyName = lastName.trim().split(/\s+/).at(-1) ?? ''
  return (
    <span className={styles.avatar} data-size={size} aria-hidden>
      {getInitial(firstName.trim())}
      {getInitial(familyName)}
    </span>
  )
}

const letters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

/** Returns the first letter in upper case, with its accents and vowel signs, which can be separate characters. */
function getInitial(name: string): string {
  const [first] = letters.segment(name)
  return first?.segment.toUpperCase() ?? ''
}
