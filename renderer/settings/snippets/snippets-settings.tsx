import { useInfiniteQuery } from '@tanstack/react-query'
import { MessageSquareText, Plus } from 'lucide-react'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { infiniteSnippetListQuery } from '@/core/records/snippets'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { FilterMenu } from '@/ui/menu/filter-menu'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { type EditedSnippet, openSnippet, useSnippetInEditor } from './open-snippets'
import { SnippetEditor } from './snippet-editor'
import { SnippetList } from './snippet-list'
import styles from './snippets-settings.module.css'

type SnippetOwner = 'pbx' | 'personal'

/** Edits the texts that users insert into messages by typing a "#" and a name. */
export function SnippetsSettings({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const [owner, setOwner] = useState<SnippetOwner>('pbx')
  // Colleagues edit the snippets of the PBX too, so the list must be up to date.
  const list = useInfiniteQuery({ ...infiniteSnippetListQuery(owner === 'pbx' ? pbxId : null), staleTime: 0 })
  const snippet = useSnippetInEditor(pbxId)
  const section = useRef<HTMLDivElement>(null)
  const newButton = useRef<HTMLButtonElement>(null)
  useEditorFocus(snippet, section, newButton)
  const openNew = () => {
    // The new snippet will appear at the top of the list.
    const scroller = section.current?.querySelector('[data-scrolling-list]')
    if (scroller) scroller.scrollTop = 0
    openSnippet(pbxId, { name: '', body: '', pbxId: null })
  }
  return (
    <SettingsPageBody>
      <div ref={section} className={styles.section}>
        {/* The list stays mounted under the editor, which keeps its scroll position. */}
        <SettingsPanel isTall className={styles.list} data-is-covered={snippet !== undefined}>
          <header className={styles.header}>
            <MessageSquareText aria-hidden />
            <h2>{t('snippetsSettings.headerText')}</h2>
            <VantriButton
              ref={newButton}
              variant={ButtonVariant.Default_200}
              size="sm"
              leftIcon={Plus}
              onClick={openNew}
            >
              {t('snippetsSettings.newButtonText')}
            </VantriButton>
          </header>
          <FilterMenu
            ariaLabel={t('a11y.filterGroup.snippets')}
            selectedFilter={owner}
            options={[
              { value: 'pbx', label: t('snippetOptions.pbx') },
              { value: 'personal', label: t('snippetOptions.personal') },
            ]}
            onChange={setOwner}
          />
          <QueryContent
            key={owner}
            query={list}
            loading={<LoadingState title={t('snippetsSettings.loadingSnippets')} />}
          >
            {snippets =>
              snippets.length === 0 ? (
                <EmptyState title={t('snippetsSettings.noSnippetsFound')} />
              ) : (
                <SnippetList pbxId={pbxId} list={list} snippets={snippets} newButton={newButton} />
              )
            }
          </QueryContent>
        </SettingsPanel>
        {snippet && <SnippetEditor key={snippet.uuid} snippet={snippet} />}
      </div>
    </SettingsPageBody>
  )
}

/**
 * Moves the focus into the editor, and back to the button that opened it, unless the user has moved the focus
 * elsewhere.
 */
function useEditorFocus(
  snippet: EditedSnippet | undefined,
  section: RefObject<HTMLElement | null>,
  newButton: RefObject<HTMLElement | null>,
): void {
  const previousSnippet = useRef(snippet)
  useEffect(() => {
    const closed = previousSnippet.current
    previousSnippet.current = snippet
    const { activeElement } = document
    const isElsewhere = activeElement !== document.body && !section.current?.contains(activeElement)
    if (snippet === closed || isElsewhere) return
    const selector = snippet ? 'form input' : `[data-snippet="${closed?.id}"]`
    const target = section.current?.querySelector<HTMLElement>(selector) ?? newButton.current
    target?.focus()
  }, [snippet, section, newButton])
}
