import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import { EmptyState } from '@/ui/placeholder/empty-state'
import styles from './file-preview.module.css'
import { isPdf } from './read-document'

const PICTURE = /\.(jpe?g|gif|png|webp|bmp)$/i
const TEXT = /\.(txt|csv)$/i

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
  const [address, setAddress] = useState<string>()
  const isText = TEXT.test(file.name)
  useEffect(() => {
    // Browsers don't display CSV files, and assume an outdated encoding for texts without a charset.
    const shown = isText ? new Blob([file], { type: 'text/plain;charset=utf-8' }) : file
    const created = URL.createObjectURL(shown)
    setAddress(created)
    return () => URL.revokeObjectURL(created)
  }, [file, isText])
  if (!address) return null
  if (PICTURE.test(file.name)) return <img src={address} alt={file.name} className={styles.picture} />
  if (isPdf(file)) {
    return (
      <div className={styles.frame}>
        <PdfViewer file={address} filename={file.name} />
      </div>
    )
  }
  if (!isText) return <EmptyState title={t('contentAcceptedMulti.noPreview')} />
  // The sandbox prevents scripts in the document from running.
  return <iframe src={address} title={file.name} sandbox="" className={styles.frame} />
}
