import { File as FileIcon, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { useLocalImagePreviewUrl } from '../local-image-preview-url'
import styles from './attachment-preview.module.css'

interface AttachmentPreviewProps {
  file: File
  onRemove: () => void
}

/** Shows the file that will be sent with the text. */
export function AttachmentPreview({ file, onRemove }: AttachmentPreviewProps) {
  const { t } = useTranslation()
  const preview = useLocalImagePreviewUrl(file)
  return (
    <div className={styles.file}>
      {preview ? (
        <img src={preview} alt={file.name} />
      ) : (
        <>
          <FileIcon size={24} aria-hidden />
          <span className={styles.name}>{file.name}</span>
        </>
      )}
      <IconButton
        actionIcon={X}
        variant={IconButtonVariant.Default_100}
        size="xs"
        tooltipText={t('contentAcceptedMulti.removeFile', { replace: { fileName: file.name } })}
        onClick={onRemove}
      />
    </div>
  )
}
