import { useSortable } from '@dnd-kit/sortable'
import { ArrowDown, ArrowUp, Eye, FileText, Trash2 } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { formatFileSize } from '@/core/formats/files'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { FaxDocumentProblem } from './document-problems'
import styles from './document-row.module.css'
import type { FaxDocument } from './documents'
import { FilePreviewDialog } from './file-preview'

interface DocumentRowProps extends Pick<ComponentProps<'li'>, 'ref' | 'style' | 'onPointerDown'> {
  name: string
  /** Undefined for the cover page, which isn't drawn until it is needed. */
  size?: number
  getFile: () => Promise<File>
  isDuplicate?: boolean
  isTooLarge?: boolean
  problem?: FaxDocumentProblem | undefined
  /** The position among several documents. Undefined if there is only one. */
  position?: { isFirst: boolean; isLast: boolean }
  onMove?: (step: number) => void
  onRemove: () => void
}

export function FaxDocumentRow({
  name: fileName,
  size,
  getFile,
  isDuplicate = false,
  isTooLarge = false,
  problem,
  position,
  onMove,
  onRemove,
  ...attributes
}: DocumentRowProps) {
  const { t } = useTranslation()
  const [preview, setPreview] = useState<File>()
  const [isPreviewOpen, setIsPreviewOpen] = useState(false)
  const textOptions = { replace: { fileName } }
  const status = getStatus({ isDuplicate, isTooLarge, problem })
  const text = size === undefined ? fileName : `${fileName} (${formatFileSize(size)})`
  const openPreview = async () => {
    setPreview(await getFile())
    setIsPreviewOpen(true)
  }
  const button = { size: 'sm', variant: IconButtonVariant.Default_100 } as const
  return (
    <li {...attributes} className={styles.row} data-document={size === undefined ? undefined : true}>
      <FileText size={16} aria-hidden />
      <span className={styles.name} data-status={status?.level}>
        {status
          ? t('contentAcceptedMulti.fileWithStatus', { replace: { file: text, status: t(status.text) } })
          : text}
      </span>
      {position && onMove && (
        <>
          <IconButton
            {...button}
            actionIcon={ArrowUp}
            ariaLabel={t('contentAcceptedMulti.moveUp', textOptions)}
            aria-disabled={position.isFirst}
            onClick={() => onMove(-1)}
          />
          <IconButton
            {...button}
            actionIcon={ArrowDown}
            ariaLabel={t('contentAcceptedMulti.moveDown', textOptions)}
            aria-disabled={position.isLast}
            onClick={() => onMove(1)}
          />
        </>
      )}
      <IconButton
        {...button}
        actionIcon={Eye}
        ariaLabel={t('contentAcceptedMulti.previewFile', textOptions)}
        onClick={() => void openPreview()}
      />
      <IconButton
        {...button}
        actionIcon={Trash2}
        ariaLabel={t('contentAcceptedMulti.removeFile', textOptions)}
        onClick={onRemove}
      />
      {preview && (
        <FilePreviewDialog file={preview} open={isPreviewOpen} onClose={() => setIsPreviewOpen(false)} />
      )}
    </li>
  )
}

/** Returns the most important problem. Errors, which prevent sending, come before warnings. */
function getStatus({
  isDuplicate,
  isTooLarge,
  problem,
}: Pick<DocumentRowProps, 'isDuplicate' | 'isTooLarge' | 'problem'>) {
  if (problem === 'changed') return { level: 'error', text: 'contentAcceptedMulti.changed' } as const
  if (problem === 'locked') return { level: 'error', text: 'contentAcceptedMulti.needsPassword' } as const
  if (isTooLarge) {
    const text = isDuplicate ? 'possibleDuplicateAndTooLarge' : 'tooLarge'
    return { level: 'error', text: `contentAcceptedMulti.${text}` } as const
  }
  if (problem === 'damaged')
    return { level: 'warning', text: 'contentAcceptedMulti.possiblyDamaged' } as const
  if (isDuplicate) return { level: 'warning', text: 'contentAcceptedMulti.possibleDuplicate' } as const
  return undefined
}

interface SortableDocumentRowProps extends Omit<DocumentRowProps, 'name' | 'size' | 'getFile'> {
  document: FaxDocument
}

/** Can be dragged to another position with the pointer. For the keyboard, the row has buttons. */
export function SortableFaxDocumentRow({ document, ...row }: SortableDocumentRowProps) {
  const { setNodeRef, listeners, transform, transition, isDragging } = useSortable({ id: document.key })
  return (
    <FaxDocumentRow
      {...row}
      ref={setNodeRef}
      name={document.file.name}
      size={document.file.size}
      getFile={async () => document.file}
      onPointerDown={event => {
        const isOnButton = event.target instanceof Element && event.target.closest('button')
        if (!isOnButton) listeners?.onPointerDown?.(event)
      }}
      style={{
        transform: transform ? `translateY(${transform.y}px)` : undefined,
        transition,
        boxShadow: isDragging ? 'var(--shadow-default)' : undefined,
      }}
    />
  )
}
