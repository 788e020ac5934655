import { Dialog } from '@ark-ui/react/dialog'
import { Check } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { PhoneNumberBulkStatusResult } from '@/core/service/phone-numbers'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { Badge } from '../number-badges'
import { formatPhoneNumberNationalIfUs, getPhoneNumberStatusColor } from '../number-formats'
import styles from './numbers-list.module.css'

interface BulkStatusOutcomeProps {
  result: PhoneNumberBulkStatusResult | undefined
  finalFocusEl: () => HTMLElement | null
  onClose: () => void
}

/** A dialog that shows how many numbers have the new status, and why the others failed. */
export function PhoneNumberBulkResultDialog({ result, finalFocusEl, onClose }: BulkStatusOutcomeProps) {
  const { t } = useTranslation()
  const shown = useLastNonEmpty(result)
  const successCount = shown?.success_count ?? 0
  const errors = shown?.errors ?? []
  const totalCount = successCount + errors.length

  const getTexts = () => {
    if (errors.length === 0) {
      return {
        title: t('phoneNumbers.bulk.results.titleSuccess'),
        summary: t('phoneNumbers.bulk.results.summarySuccess', { count: successCount }),
      }
    }
    if (successCount === 0) {
      return {
        title: t('phoneNumbers.bulk.results.titleAllFailed'),
        summary: t('phoneNumbers.bulk.results.summaryAllFailed', { count: totalCount }),
      }
    }
    const counts = { successCount, totalCount, failedCount: errors.length }
    return {
      title: t('phoneNumbers.bulk.results.titlePartial'),
      summary: t('phoneNumbers.bulk.results.summaryPartial', counts),
    }
  }
  const { title, summary } = getTexts()
  return (
    <ModalDialog
      open={result !== undefined && totalCount > 0}
      title={title}
      finalFocusEl={finalFocusEl}
      onClose={onClose}
      footer={<VantriButton onClick={onClose}>{t('phoneNumbers.bulk.results.close')}</VantriButton>}
    >
      <Dialog.Description className={styles.summary}>
        {errors.length === 0 && <Check size={20} aria-hidden />}
        {summary}
      </Dialog.Description>
      {errors.length > 0 && (
        <div className={styles.errors}>
          <table aria-label={title}>
            <thead>
              <tr>
                <th scope="col">{t('phoneNumbers.bulk.results.colNumber')}</th>
                <th scope="col">{t('phoneNumbers.bulk.results.colStatus')}</th>
                <th scope="col">{t('phoneNumbers.bulk.results.colError')}</th>
              </tr>
            </thead>
            <tbody>
              {errors.map(({ id, number, current_status: status, error }) => (
                <tr key={id}>
                  <td>{formatPhoneNumberNationalIfUs(number)}</td>
                  <td>{status ? <Badge color={getPhoneNumberStatusColor(status)}>{status}</Badge> : '—'}</td>
                  <td>{error}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
    </ModalDialog>
  )
}
