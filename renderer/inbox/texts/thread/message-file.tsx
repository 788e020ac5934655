import { Download, File as FileIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast } from '@/core/announcements/toasts'
import { openFetchedUrlInNewTab } from '@/core/page/new-tab'
import type { MessageFile } from '@/core/service/messaging'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { classNames } from '@/ui/theme/class-names'
import { downloadImage, type FetchFileUrl, useRenewableImageUrl } from '../renewable-file-url'
import styles from './message-file.module.css'

interface MessageFileProps {
  file: MessageFile
  senderLabel: string
  isOutbound: boolean
  renewAddress: FetchFileUrl
}

export function MessageFileView(props: MessageFileProps) {
  return props.file.mime_type?.startsWith('image/') ? <ImageFile {...props} /> : <LinkedFile {...props} />
}

function ImageFile(props: MessageFileProps) {
  const { file, senderLabel, isOutbound, renewAddress } = props
  const { t } = useTranslation()
  const { address, hasFailed, onError } = useRenewableImageUrl(file.url, renewAddress)
  const track = (event: MessagingAnalyticsEvent) => telemetry.track(AnalyticsNamespace.MESSAGING, event)
  const open = () => {
    track(MessagingAnalyticsEvent.MmsMessagePreviewed)
    const preview = { previewUrl: address, previewFilename: file.name, refetchUrl: renewAddress }
    setModalState('previewModal', { open: true, ...preview })
  }
  const download = () => {
    track(MessagingAnalyticsEvent.MmsMessageDownloaded)
    void downloadImage(file.url, file.name, renewAddress)
  }
  // Most browsers show neither HEIC nor TIFF.
  if (hasFailed) return <FileRow name={file.name} isOutbound={isOutbound} onDownload={download} />
  return (
    <div className={classNames(styles.image, isOutbound && styles.outbound)}>
      <button
        type="button"
        className={styles.thumbnail}
        aria-label={t('a11y.messages.openImage', { replace: { name: file.name } })}
        onClick={open}
        onContextMenu={event => event.preventDefault()}
      >
        <img
          src={address}
          alt={file.name || t('a11y.messages.imageFrom', { replace: { sender: senderLabel } })}
          loading="lazy"
          onError={onError}
        />
      </button>
      <DownloadButton name={file.name} onClick={download} />
    </div>
  )
}

/** Opens the file in a new tab, where the browser plays or downloads it. */
function LinkedFile({ file, isOutbound, renewAddress }: MessageFileProps) {
  const { t } = useTranslation()
  const open = async () => {
    const isOpen = await openFetchedUrlInNewTab(async () => (await renewAddress()) ?? file.url)
    if (!isOpen) showErrorToast({ message: t('common.genericError') })
  }
  return <FileRow name={file.name} isOutbound={isOutbound} onDownload={open} />
}

interface FileRowProps {
  name: string
  isOutbound: boolean
  onDownload: () => void
}

function FileRow({ name, isOutbound, onDownload }: FileRowProps) {
  return (
    <div className={classNames(styles.image, styles.file, isOutbound && styles.outbound)}>
      <div className={styles.chip}>
        <FileIcon size={20} aria-hidden />
        <span>{name}</span>
      </div>
      <DownloadButton name={name} onClick={onDownload} />
    </div>
  )
}

function DownloadButton({ name, onClick }: { name: string; onClick: () => void }) {
  const { t } = useTranslation()
  return (
    <IconButton
      className={styles.download}
      actionIcon={Download}
      variant={IconButtonVariant.Default_200}
      size="sm"
      tooltipText={t('a11y.messages.downloadFile', { replace: { name } })}
      onClick={onClick}
    />
  )
}
