/*
 * Turns typed text into tags that the parent owns, while the text and the rejected values are kept
 * here. Enter and the blur handler share `commit`, which reports the valid values through
 * `onChange` and puts the others back in the field. At the limit the field is read-only and out of
 * the tab order, so the focus goes to the last remove button. Removing a tag brings it back to the
 * field.
 */
import { X } from 'lucide-react'
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { useBlurHandlerAfterMouseUp } from './blur-after-mouse-up'
import { isEnterPress } from './enter-key'
import styles from './tag-input.module.css'

interface TagInputProps {
  label: string
  placeholder: string
  guideText: string
  /** The kind of value, for the message "This value is not a valid …". */
  valueType: string
  maxTags: number
  tags: readonly string[]
  isValid: (value: string) => boolean
  onChange: (tags: string[]) => void
}

/** A field that turns typed values, separated by commas, into tags that the user can remove. */
export function TagInput({
  label,
  placeholder,
  guideText,
  valueType,
  maxTags,
  tags,
  isValid,
  onChange,
}: TagInputProps) {
  const { t } = useTranslation()
  const id = useId()
  const box = useRef<HTMLDivElement>(null)
  const help = useRef<HTMLParagraphElement>(null)
  const [text, setText] = useState('')
  const [invalidValues, setInvalidValues] = useState<string[]>([])
  const isFull = tags.length >= maxTags
  // Gives false for an empty list, so the result serves both as the message and as the condition
  // for showing it.
  const getErrorText = (values: readonly string[]) =>
    values.length > 0 &&
    t(values.length > 1 ? 'tagInput.invalidValues' : 'tagInput.invalidValue', { valueType })
  const error = getErrorText(invalidValues)

  const commit = () => {
    const values = text
      .split(',')
      .map(value => value.trim())
      .filter(Boolean)
    // Text of only commas and spaces is left as it is, and a previous error is not touched.
    if (values.length === 0) return
    const rejected = values.filter(value => !isValid(value))
    // Existing tags come first and the `Set` drops repeated values, so the cut falls on the values
    // typed last. With one tag and a limit of two, typing `b, c` adds only `b`.
    const next = [...new Set([...tags, ...values.filter(isValid)])].slice(0, maxTags)
    // True just for the commit that fills the last place, so a later commit in the full field does
    // not announce the limit again.
    const isLimitReached = !isFull && next.length >= maxTags
    setInvalidValues(rejected)
    // A full field displays nothing, but this text stays in the state and shows again once a tag
    // is removed.
    setText(rejected.join(', '))
    if (next.length !== tags.length) onChange(next)
    const limit = isLimitReached && t('tagInput.limitReached', { maxTags })
    const errorText = getErrorText(rejected)
    const announcement =
      errorText && limit
        ? t('tagInput.errorAndLimit', { replace: { error: errorText, limit } })
        : errorText || limit
    if (announcement) announce(announcement)
    // After a blur to a control outside the box, the focus stays where the user has put it.
    if (isLimitReached && box.current?.contains(document.activeElement)) focusLastTag()
  }
  const handleBlur = useBlurHandlerAfterMouseUp(commit)
  // The button of a new tag exists only after the parent has rendered the new list, so the search
  // for it waits for a frame.
  const focusLastTag = () =>
    requestAnimationFrame(() => [...(box.current?.querySelectorAll('button') ?? [])].at(-1)?.focus())
  const remove = (tag: string) => {
    onChange(tags.filter(other => other !== tag))
    // The pressed button disappears together with its tag, which would leave the keyboard user
    // without a focused element.
    requestAnimationFrame(() => box.current?.querySelector('input')?.focus())
  }
  return (
    <div ref={box} className={styles.box}>
      <label htmlFor={id}>{label}</label>
      {tags.length > 0 && (
        <ul className={styles.tags}>
          {tags.map(tag => (
            <li key={tag}>
              {tag}
              <button
                type="button"
                aria-label={t('tagInput.removeTag', { replace: { value: tag } })}
                onKeyDown={event => event.repeat && event.preventDefault()}
                onClick={() => remove(tag)}
              >
                <X size={12} aria-hidden />
              </button>
            </li>
          ))}
        </ul>
      )}
      <input
        id={id}
        type="text"
        autoComplete="off"
        className={styles.field}
        aria-describedby={`${id}-help`}
        aria-invalid={Boolean(error) || undefined}
        aria-disabled={isFull || undefined}
        readOnly={isFull}
        tabIndex={isFull ? -1 : undefined}
        placeholder={isFull ? undefined : placeholder}
        value={isFull ? '' : text}
        onChange={event => {
          setText(event.target.value)
          setInvalidValues([])
        }}
        onBlur={handleBlur}
        onKeyDown={event => {
          if (!isEnterPress(event)) return
          // Keeps Enter from also submitting a form around the field.
          event.preventDefault()
          commit()
          // New tags push the field down, and the error text below it could leave the view.
          requestAnimationFrame(() => help.current?.scrollIntoView?.({ block: 'nearest' }))
        }}
      />
      <p ref={help} id={`${id}-help`} className={error ? styles.error : styles.help}>
        {error
          ? t('tagInput.errorAndLimit', { replace: { error, limit: t('tagInput.commaSeparated') } })
          : guideText}
      </p>
    </div>
  )
}
