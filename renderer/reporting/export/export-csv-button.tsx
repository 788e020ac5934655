import { Download } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { Logger } from '@/core/logging/logger'
import { ButtonVariant, ReportingButton } from '@/ui/button/vantri-button'
import { CsvExportError, type CsvTable, downloadCsv } from './csv-file'

const EXPORTED_LABEL_MS = 5_000

const logger = new Logger('Reports')

export function ExportCsvButton({ getTable }: { getTable: (() => CsvTable) | undefined }) {
  const { t } = useTranslation()
  const [isExported, setIsExported] = useState(false)
  useEffect(() => {
    if (!isExported) return
    const timer = setTimeout(() => setIsExported(false), EXPORTED_LABEL_MS)
    return () => clearTimeout(timer)
  }, [isExported])

  const exportTable = () => {
    if (!getTable) return
    try {
      downloadCsv(getTable())
      setIsExported(true)
      showSuccessToast({ message: t('dashboards.csvExport.success') })
    } catch (error) {
      const isExportError = error instanceof CsvExportError
      if (!isExportError) logger.error('CSV export error:', error)
      showErrorToast({
        message: t('dashboards.csvExport.failed'),
        description: isExportError ? error.message : undefined,
      })
    }
  }
  return (
    <ReportingButton
      variant={ButtonVariant.Default_200}
      leftIcon={Download}
      aria-label={t('dashboards.csvExport.buttonLabel')}
      disabled={!getTable || isExported}
      onClick={exportTable}
    >
      {t(isExported ? 'dashboards.csvExport.exported' : 'dashboards.csvExport.buttonLabel')}
    </ReportingButton>
  )
}
