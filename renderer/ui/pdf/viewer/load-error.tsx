/*
 * Shows the translated load error with the role `alert`, so that screen readers announce it as
 * soon as it appears.
 */
import { useTranslation } from 'react-i18next'
import { Text, TextVariant } from '../../text/text'

export function PdfLoadErrorMessage() {
  const { t } = useTranslation()
  return (
    <Text
      role="alert"
      fontStyle={TextVariant.Normal}
      color="var(--red-solid)"
      style={{ padding: '2rem' }}
      text={t('pdfViewer.loadError')}
    />
  )
}
