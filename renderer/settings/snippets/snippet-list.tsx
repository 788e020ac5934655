import { Trash2 } from 'lucide-react'
import { type RefObject, useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast } from '@/core/announcements/toasts'
import { deleteSnippet, toEditableSnippet } from '@/core/records/snippets'
import type { Snippet } from '@/core/service/messaging'
import { appI18n } from '@/core/texts/app-i18n'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { getInfiniteListProps, type InfiniteListQueryResult } from '@/ui/list/infinite-list-props'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { openSnippet } from './open-snippets'
import styles from './snippet-list.module.css'

interface SnippetListProps {
  /** The PBX whose settings are open. */
  pbxId: number
  list: InfiniteListQueryResult
  snippets: readonly Snippet[]
  /** Gets the focus after the last snippet was deleted. */
  newButton: RefObject<HTMLElement | null>
}

export function SnippetList({ pbxId, list, snippets, newButton }: SnippetListProps) {
  const { t } = useTranslation()
  const renderRow = useCallback(
    (_index: number, snippet: Snippet) => (
      <div className={styles.row}>
        <button
          type="button"
          className={styles.name}
          data-snippet={snippet.id}
          aria-label={t('snippetsSettings.editSnippetLabel', { replace: { name: snippet.name } })}
          onClick={() => openSnippet(pbxId, { id: snippet.id, ...toEditableSnippet(snippet) })}
        >
          {snippet.name}
        </button>
        <IconButton
          actionIcon={Trash2}
          variant={IconButtonVariant.Destructive_000}
          size="sm"
          tooltipText={t('snippetsSettings.tooltipDelete')}
          ariaLabel={t('snippetsSettings.deleteSnippetLabel', { replace: { name: snippet.name } })}
          onClick={({ currentTarget }) =>
            confirmAndDelete(snippet.id, () => findFocusAfterRowRemoval(currentTarget) ?? newButton.current)
          }
        />
      </div>
    ),
    [t, pbxId, newButton],
  )
  return (
    <ScrollingList
      className={styles.list}
      itemData={snippets}
      getItemKey={snippet => snippet.id}
      onBuildItemContent={renderRow}
      {...getInfiniteListProps(list)}
    />
  )
}

function confirmAndDelete(id: number, getFocusTargetAfterConfirm: () => HTMLElement | null): void {
  openConfirmationDialog({
    getTexts: t => ({
      title: t('snippetsSettings.confirmationModal.title'),
      message: t('snippetsSettings.confirmationModal.message'),
      confirmText: t('snippetsSettings.confirmationModal.confirmText'),
      cancelText: t('snippetsSettings.confirmationModal.cancelText'),
    }),
    isDestructive: true,
    getFocusTargetAfterConfirm,
    onConfirm: async () => {
      try {
        await deleteSnippet(id)
        telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.DeleteSnippetSuccess)
      } catch {
        showErrorToast({ message: appI18n.t('snippetsSettings.errorWithTimeout') })
      }
    },
  })
}
