import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'

export default function FormattedCallerNumber({ number }: { number: string }) {
  const { t } = useTranslation()
  return formatPhoneNumber(number) || t('popup.callItem.unknownNumber')
}
