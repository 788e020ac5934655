import styles from './initials-avatar.module.css'

interface InitialsAvatarProps {
  firstName?: string | undefined
  lastName?: string | undefined
  size?: 'sm' | 'lg'
}

/** Stands for a person, beside their name. */
export function InitialsAvatar({ firstName = '', lastName = '', size = 'lg' }: InitialsAvatarProps) {
  const familyName = lastName.trim().split(/\s+/).at(-1) ?? ''
  return (
    <span className={styles.avatar} data-size={size} aria-hidden>
      {findInitial(firstName.trim())}
      {findInitial(familyName)}
    </span>
  )
}

const letters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

/** With its accents and vowel signs, however many characters they take. */
function findInitial(name: string): string {
  const [first] = letters.segment(name)
  return first?.segment.toUpperCase() ?? ''
}
