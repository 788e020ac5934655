import { Field as ArkField } from '@ark-ui/react/field'
import { type RefObject, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Field } from '@/ui/fields/field'
import styles from './cover-note.module.css'
import { countCoverPageNoteLines, MAX_COVER_PAGE_NOTE_LINES } from './cover-page'

interface CoverNoteProps {
  note: RefObject<string>
  onFitsChange: (fits: boolean) => void
}

export function CoverPageNoteField({ note, onFitsChange }: CoverNoteProps) {
  const { t } = useTranslation()
  const [lines, setLines] = useState(() => countCoverPageNoteLines(note.current))
  const handleChange = (text: string) => {
    note.current = text
    const next = countCoverPageNoteLines(text)
    setLines(next)
    onFitsChange(next <= MAX_COVER_PAGE_NOTE_LINES)
  }
  return (
    <Field.Root invalid={lines > MAX_COVER_PAGE_NOTE_LINES}>
      <Field.Label>{t('newFaxForm.coverPageNoteLabel')}</Field.Label>
      <ArkField.Textarea
        className={styles.note}
        rows={3}
        placeholder={t('newFaxForm.textAreaPlaceholder')}
        defaultValue={note.current}
        onChange={event => handleChange(event.target.value)}
      />
      <Field.ErrorText>
        {t('newFaxForm.noteTooLong', { lines, maxLines: MAX_COVER_PAGE_NOTE_LINES })}
      </Field.ErrorText>
    </Field.Root>
  )
}
