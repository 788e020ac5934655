import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import { EmptyState } from '@/ui/placeholder/empty-state'
import styles from './file-preview.module.css'
import { hasPdfTypeOrName } from './inspect-document'

const IMAGE_EXTENSIONS = /\.(jpe?g|gif|png|webp|bmp)$/i
const TEXT_EXTENSIONS = /\.(txt|csv)$/i

interface FilePreviewProps {
  file: File
  open: boolean
  onClose: () => void
}

export function FilePreviewDialog({ file, open, onClose }: FilePreviewProps) {
  const { t } = useTranslation()
  return (
    <ModalDialog
      open={open}
      onClose={onClose}
      title={file.name}
      size="page"
      footer={
        <VantriButton variant={ButtonVariant.Default_100} onClick={onClose}>
          {t('global.close')}
        </VantriButton>
      }
    >
      {/* Faxes must not appear in the session recordings of product analytics. */}
      <div className="ph-no-capture">
        <FileContent file={file} />
      </div>
    </ModalDialog>
  )
}

function FileContent({ file }: { file: File }) {
  const { t } = useTranslation()
  const [url, setUrl] = useState<string>()
  const isText = TEXT_EXTENSIONS.test(file.name)
  useEffect(() => {
    // Browsers don't display CSV files, and assume an outdated encoding for texts without a charset.
    const previewBlob = isText ? new Blob([file], { type: 'text/plain;charset=utf-8' }) : file
    const objectUrl = URL.createObjectURL(previewBlob)
    setUrl(objectUrl)
    return () => URL.revokeObjectURL(objectUrl)
  }, [file, isText])
  if (!url) return null
  if (IMAGE_EXTENSIONS.test(file.name)) return <img src={url} alt={file.name} className={styles.image} />
  if (hasPdfTypeOrName(file)) {
    return (
      <div className={styles.frame}>
        <PdfViewer file={url} filename={file.name} />
      </div>
    )
  }
  if (!isText) return <EmptyState title={t('contentAcceptedMulti.noPreview')} />
  // The sandbox prevents scripts in the document from running.
  return <iframe src={url} title={file.name} sandbox="" className={styles.frame} />
}
