import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import styles from './file-preview.module.css'

const PICTURE = /\.(jpe?g|gif|png|webp|bmp)$/i

interface FilePreviewProps {
  file: File
  open: boolean
  onClose: () => void
}

export function FilePreview({ file, open, onClose }: FilePreviewProps) {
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
      {/* What is sent stays out of the recordings of product analytics. */}
      <div className="ph-no-capture">
        <FileContent file={file} />
      </div>
    </ModalDialog>
  )
}

function FileContent({ file }: { file: File }) {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    const created = URL.createObjectURL(file)
    setAddress(created)
    return () => URL.revokeObjectURL(created)
  }, [file])
  if (!address) return null
  if (PICTURE.test(file.name)) return <img src={address} alt={file.name} className={styles.picture} />
  if (file.type.includes('pdf')) {
    return (
      <div className={styles.frame}>
        <PdfViewer file={address} filename={file.name} />
      </div>
    )
  }
  // Whatever a document holds, it runs nothing here.
  return <iframe src={address} title={file.name} sandbox="" className={styles.frame} />
}
