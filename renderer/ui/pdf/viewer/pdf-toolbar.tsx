/*
 * Renders the viewer's buttons and page status, while the parent holds the page number and does
 * the actual work. The page buttons report a relative distance, and the new number comes back as a
 * prop, which updates the status and has it announced to screen readers. The download button is
 * also exported, because the viewer shows it alone when a file can't be opened.
 */
import {
  ChevronFirst,
  ChevronLast,
  ChevronLeft,
  ChevronRight,
  Download,
  ExternalLink,
  Printer,
  RotateCw,
} from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useAnnouncer } from '@/core/announcements/announcer'
import { hasReadOnlyRole } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { IconButton, IconButtonVariant } from '../../button/icon-button'
import { ButtonVariant, VantriButton } from '../../button/vantri-button'
import type { IconComponent } from '../../icons/icon-component'
import { Text, TextVariant } from '../../text/text'
import styles from './pdf-toolbar.module.css'

interface PdfToolbarProps {
  pages: number
  /**
   * Counted from 1 and at most `pages`, since the distances of the page buttons are calculated
   * from it.
   */
  pageNumber: number
  /** Called with the number of pages to move forward. It is negative to move back. */
  onPageNumberChanged: (delta: number) => void
  onPrint: () => void
  onDownload: () => void
  onOpenInTab: () => void
  onRotate: () => void
}

export function PdfToolbar({
  pages,
  pageNumber,
  onPageNumberChanged,
  onPrint,
  onDownload,
  onOpenInTab,
  onRotate,
}: PdfToolbarProps) {
  const { t } = useTranslation()
  const status = t('pdfToolbar.pageStatus', { pageNumber, pages })
  useAnnouncedPage(status, pageNumber, pages)

  // A distance of 0 means that there is nowhere to go. On page 3 of 5, the four buttons get -2,
  // -1, 1 and 2; on page 1, the first two get 0. Such a button is only marked with
  // `aria-disabled`, which doesn't block clicks, so the click handler has to ignore them itself.
  const renderStepButton = (Icon: IconComponent, label: string, delta: number) => (
    <IconButton
      variant={IconButtonVariant.Default_100}
      size="sm"
      className={styles.step}
      actionIcon={Icon}
      ariaLabel={label}
      aria-disabled={delta === 0}
      onClick={() => delta === 0 || onPageNumberChanged(delta)}
    />
  )
  return (
    <div className={styles.toolbar}>
      <div className={styles.group}>
        <ToolbarAction icon={Printer} label={t('pdfToolbar.print')} onClick={onPrint} />
        <PdfDownloadButton onClick={onDownload} />
        <ToolbarAction icon={ExternalLink} label={t('pdfToolbar.openInNewTab')} onClick={onOpenInTab} />
      </div>
      <div className={styles.group}>
        {pages > 1 && (
          <>
            <Text as="span" fontStyle={TextVariant.Small} text={status} />
            {renderStepButton(ChevronFirst, t('pdfToolbar.firstPage'), 1 - pageNumber)}
            {renderStepButton(ChevronLeft, t('pdfToolbar.previousPage'), pageNumber > 1 ? -1 : 0)}
            {renderStepButton(ChevronRight, t('pdfToolbar.nextPage'), pageNumber < pages ? 1 : 0)}
            {renderStepButton(ChevronLast, t('pdfToolbar.lastPage'), pages - pageNumber)}
          </>
        )}
        <IconButton
          variant={IconButtonVariant.Default_100}
          size="sm"
          actionIcon={RotateCw}
          ariaLabel={t('pdfToolbar.rotate')}
          onClick={onRotate}
        />
      </div>
    </div>
  )
}

/** A download button. It renders nothing for users with a read-only role. */
export function PdfDownloadButton({ onClick }: { onClick: () => void }) {
  const { t } = useTranslation()
  // The selector reduces the session to a boolean, and `false` makes the component render nothing.
  const canDownload = useUserSession(({ userRoles }) => !hasReadOnlyRole(userRoles))
  return canDownload && <ToolbarAction icon={Download} label={t('pdfToolbar.download')} onClick={onClick} />
}

function ToolbarAction({
  icon,
  label,
  onClick,
}: {
  icon: IconComponent
  label: string
  onClick: () => void
}) {
  return (
    <VantriButton variant={ButtonVariant.Default_100} size="sm" leftIcon={icon} onClick={onClick}>
      <Text as="span" className={styles.label} fontStyle={TextVariant.Small} selectionDisabled text={label} />
    </VantriButton>
  )
}

/** Announces the page number when it changes, but not when the document has just loaded. */
function useAnnouncedPage(status: string, pageNumber: number, pages: number): void {
  const announce = useAnnouncer()
  // Starts with the values of the first render, so the page shown when the toolbar appears isn't
  // announced.
  const shown = useRef({ pageNumber, pages })
  useEffect(() => {
    const last = shown.current
    // Updated on each run, even without an announcement, so that the next run compares with the
    // values before it.
    shown.current = { pageNumber, pages }
    // A different page count means another document, so its first page isn't announced. A status
    // that changed only in its wording, such as after a change of language, isn't either.
    if (last.pages === pages && last.pageNumber !== pageNumber) announce(status)
  }, [status, pageNumber, pages, announce])
}
