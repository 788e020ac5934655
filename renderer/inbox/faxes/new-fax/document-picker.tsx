import { DndContext, type DragEndEvent } from '@dnd-kit/core'
import { SortableContext, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { useEffect, useRef, useState, useTransition } from 'react'
import { type FileRejection, useDropzone } from 'react-dropzone'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { FaxAcceptedMimeTypes } from '@/core/formats/files'
import { appI18n } from '@/core/texts/app-i18n'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { COVER_PAGE_FILE_NAME } from './cover-page'
import styles from './document-picker.module.css'
import type { FaxProblemsByDocument } from './document-problems'
import { FaxDocumentRow, SortableFaxDocumentRow } from './document-row'
import {
  createFaxDocuments,
  type FaxDocument,
  findDuplicateFaxDocumentKeys,
  getFaxDocumentsSize,
  isFaxDocumentTooLarge,
  moveFaxDocument,
} from './documents'
import { FaxSizeGauge } from './size-gauge'

interface DocumentPickerProps {
  documents: FaxDocument[]
  problems: FaxProblemsByDocument
  onAdd: (documents: FaxDocument[]) => void
  onChange: (documents: FaxDocument[]) => void
  /** Whether selected files are not listed yet. Reading a folder from a file server takes seconds. */
  isAdding: boolean
  onAddingChange: (isAdding: boolean) => void
  /** Shown as the first document. */
  coverPage?: { createFile: () => Promise<File>; onRemove: () => void }
}

/** Lets the user add, sort, preview and remove the documents of a fax. */
export function FaxDocumentPicker({
  documents,
  problems,
  onAdd,
  onChange,
  isAdding,
  onAddingChange,
  coverPage,
}: DocumentPickerProps) {
  const { t } = useTranslation()
  const list = useRef<HTMLUListElement>(null)
  const [rejectionMessage, setRejectionMessage] = useState('')
  // Rendering dozens of new rows would otherwise block the page.
  const [isListing, startListing] = useTransition()
  const { getRootProps, getInputProps, isDragActive, isDragReject, isProcessing, open } = useDropzone({
    accept: FaxAcceptedMimeTypes,
    minSize: 1,
    // Another selection would replace the files that are still being read.
    noDrag: isAdding,
    noClick: true,
    noKeyboard: true,
    onDrop: (accepted, rejectedFiles) => {
      setRejectionMessage(formatRejections(rejectedFiles))
      if (accepted.length > 0) startListing(() => onAdd(createFaxDocuments(accepted)))
    },
  })
  useEffect(() => onAddingChange(isProcessing || isListing), [isProcessing, isListing, onAddingChange])
  const duplicates = findDuplicateFaxDocumentKeys(documents)

  const move = (from: number, to: number) => {
    const moved = moveFaxDocument(documents, from, to)
    const fileName = documents[from]?.file.name
    if (!moved || !fileName) return
    onChange(moved)
    announce(
      t('contentAcceptedMulti.fileMoved', {
        replace: { fileName, position: to + 1, total: documents.length },
      }),
    )
  }
  const handleDragEnd = ({ active, over }: DragEndEvent) => {
    const findIndex = (key: string | number | undefined) => documents.findIndex(entry => entry.key === key)
    if (over && over.id !== active.id) move(findIndex(active.id), findIndex(over.id))
  }
  const remove = (index: number) => {
    const fileName = documents[index]?.file.name
    onChange(documents.toSpliced(index, 1))
    announceRemoval(fileName)
    focusAfterRemoval(index)
  }
  /**
   * Focuses the row that took the place of a removed one, else the row before it, else the first button of the box.
   */
  const focusAfterRemoval = (index: number) =>
    requestAnimationFrame(() => {
      const rows = list.current?.querySelectorAll<HTMLElement>('[data-document]') ?? []
      const row = rows[index] ?? rows[index - 1] ?? list.current?.parentElement
      row?.querySelector<HTMLElement>('button:not([aria-disabled=true])')?.focus()
    })
  const clear = () => {
    setRejectionMessage('')
    onChange([])
    focusAfterRemoval(0)
  }
  const announceRemoval = (fileName: string | undefined) =>
    announce(t('contentAcceptedMulti.fileRemoved', { replace: { fileName } }))
  return (
    <div className={styles.picker}>
      <FaxSizeGauge total={getFaxDocumentsSize(documents)} />
      <div {...getRootProps()} className={styles.box} data-rejected={isDragReject || undefined}>
        <input {...getInputProps()} />
        {isDragActive ? (
          <p className={styles.hint}>{t(`contentDropped.${isDragReject ? 'notAllowed' : 'allowed'}`)}</p>
        ) : (
          <>
            {/* `DndContext` renders its announcements beside its children, which is not allowed inside a list. */}
            <DndContext onDragEnd={handleDragEnd}>
              <ul ref={list}>
                {coverPage && (
                  <FaxDocumentRow
                    name={COVER_PAGE_FILE_NAME}
                    getFile={coverPage.createFile}
                    onRemove={() => {
                      coverPage.onRemove()
                      announceRemoval(COVER_PAGE_FILE_NAME)
                      focusAfterRemoval(0)
                    }}
                  />
                )}
                <SortableContext
                  items={documents.map(({ key }) => key)}
                  strategy={verticalListSortingStrategy}
                >
                  {documents.map((document, index) => (
                    <SortableFaxDocumentRow
                      key={document.key}
                      document={document}
                      isDuplicate={duplicates.has(document.key)}
                      isTooLarge={isFaxDocumentTooLarge(document)}
                      problem={problems.get(document.key)}
                      onRemove={() => remove(index)}
                      {...(documents.length > 1 && {
                        position: { isFirst: index === 0, isLast: index === documents.length - 1 },
                        onMove: (step: number) => move(index, index + step),
                      })}
                    />
                  ))}
                </SortableContext>
              </ul>
            </DndContext>
            <button
              type="button"
              className={styles.hint}
              aria-disabled={isAdding}
              onClick={() => isAdding || open()}
            >
              {t(isAdding ? 'loadingSpinner.label' : 'contentDefault.placeholder')}
              <small>{t('newFaxForm.dropzonePlaceholder')}</small>
            </button>
          </>
        )}
      </div>
      {rejectionMessage && (
        <p key={rejectionMessage} ref={scrollTo} role="alert" className={styles.error}>
          {rejectionMessage}
        </p>
      )}
      {documents.length > 0 && (
        <div className={styles.toolbar}>
          {duplicates.size > 0 && <span className={styles.warning}>{t('toolbar.potentialDuplicates')}</span>}
          <VantriButton variant={ButtonVariant.Default_100} size="sm" onClick={clear}>
            {t('toolbar.clearAll')}
          </VantriButton>
        </div>
      )}
    </div>
  )
}

/** Scrolls to the message, which is shown below all documents and may be outside the visible part of the dialog. */
function scrollTo(rejectionMessage: HTMLElement | null): void {
  rejectionMessage?.scrollIntoView?.({ block: 'nearest' })
}

function formatRejections(rejections: readonly FileRejection[]): string {
  const isEmpty = ({ errors }: FileRejection) => errors.every(({ code }) => code === 'file-too-small')
  const fileNames = rejections.filter(isEmpty).map(({ file }) => file.name)
  const texts = [formatUnsupportedFiles(rejections.filter(rejection => !isEmpty(rejection)))]
  if (fileNames.length > 0) {
    texts.push(appI18n.t('contentDropped.emptyRefused', { replace: { fileNames: fileNames.join(', ') } }))
  }
  return texts.filter(Boolean).join('\n')
}

function formatUnsupportedFiles(rejectedFiles: readonly FileRejection[]): string {
  const [first] = rejectedFiles
  if (!first) return ''
  if (rejectedFiles.length > 1) return appI18n.t('contentDropped.severalRefused')
  const type = first.file.name.split('.').pop() || 'unknown'
  return appI18n.t('contentDropped.unsupportedType', { replace: { type } })
}
