import { type FileRejection, useDropzone } from 'react-dropzone'
import { showErrorToast } from '@/core/announcements/toasts'
import { FileSizeLimit, MmsAcceptedMimeTypes } from '@/core/formats/files'
import { ApiRoutes } from '@/core/session/api-routes'
import { appI18n } from '@/core/texts/app-i18n'

export type SelectedAttachmentState = ReturnType<typeof useSelectedAttachment>

/**
 * Manages the one file of a text, whose state the caller stores. Users can pick it, or drop it on the element that has
 * the `getRootProps`.
 */
export function useSelectedAttachment([file, setFile]: [
  file: File | undefined,
  setFile: (file?: File) => void,
]) {
  const dropzone = useDropzone({
    accept: MmsAcceptedMimeTypes,
    minSize: 1,
    maxSize: FileSizeLimit.MAX_MMS,
    multiple: false,
    noClick: true,
    noKeyboard: true,
    // Cells copied from a spreadsheet include an image of them, which would be attached.
    noPaste: true,
    useFsAccessApi: false,
    // A second file is rejected here. If the drop zone were disabled instead, the browser would leave the page to open
    // the dropped file.
    onDrop: ([accepted], [rejection]) => {
      if (file) {
        showTooManyFilesToast()
        return
      }
      if (accepted) setFile(accepted)
      if (rejection) showRejectionToast(rejection)
    },
  })
  return {
    file,
    openFileDialog: dropzone.open,
    remove: () => setFile(undefined),
    isFileDialogOpen: dropzone.isFileDialogActive,
    isDraggedOver: !file && dropzone.isDragAccept,
    getRootProps: dropzone.getRootProps,
    getInputProps: dropzone.getInputProps,
  }
}

function showTooManyFilesToast(): void {
  showErrorToast({ message: appI18n.t('dropZoneMappings.tooManyFiles') })
}

function showRejectionToast({ file, errors: [error] }: FileRejection): void {
  const { t } = appI18n
  if (error?.code === 'too-many-files') {
    showTooManyFilesToast()
  } else if (error?.code === 'file-too-large') {
    showErrorToast({
      message: t('dropZoneMappings.fileToLarge.title'),
      description: t('dropZoneMappings.fileToLarge.description', {
        maxFileSize: FileSizeLimit.MAX_MMS / FileSizeLimit.BytesOfMega,
      }),
    })
  } else if (error?.code === 'file-invalid-type') {
    showErrorToast({
      message: t('dropZoneMappings.fileInvalidType.title'),
      description: t('dropZoneMappings.fileInvalidType.description', {
        replace: { urlLink: ApiRoutes.HELP_CENTER },
      }),
    })
  } else if (error?.code === 'file-too-small') {
    showErrorToast({ message: t('contentDropped.emptyRefused', { replace: { fileNames: file.name } }) })
  } else {
    showErrorToast({
      message: t('dropZoneMappings.general.title'),
      description: t('dropZoneMappings.general.description'),
    })
  }
}
