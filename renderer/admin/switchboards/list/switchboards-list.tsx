/*
 * Lists the switchboards of one phone system as searchable cards and opens the dialogs to create,
 * edit and delete them. The extensions supply the cards, and a second query only adds the dates at
 * which the drawings changed. Which dialog is open follows from two pieces of state that the
 * buttons set and the dialogs' `onClose` clears. Creating a switchboard leads on to its own page,
 * while editing stays on the list.
 */
import { useQuery } from '@tanstack/react-query'
import { Pencil, Plus, Trash2, Workflow } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { useClientSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import { allExtensionsQuery } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { formatDateTime } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { CardList, useFocusAfterCardDeletion } from '@/ui/list/card-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { DeleteSwitchboardDialog } from '../editor/delete-switchboard-dialog'
import { switchboardUpdateDatesQuery } from '../switchboard-queries'
import { SwitchboardDialog } from './switchboard-dialog'
import styles from './switchboards-list.module.css'

export function SwitchboardsList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const extensions = useQuery(allExtensionsQuery(pbxId, ExtensionType.Switchboard))
  // Only the data is used, so the cards don't wait for this query. Until it arrives, or if it
  // fails, they show the date of the extension instead.
  const { data: switchboards } = useQuery(switchboardUpdateDatesQuery(pbxId))
  // Keyed by the id of the extension, which drawings store as `extension_dial_plan`. Each card can
  // then look up its date without searching the whole array.
  const changedAt = useMemo(
    () =>
      new Map(
        (switchboards ?? []).map(switchboard => [switchboard.extension_dial_plan, switchboard.updated_at]),
      ),
    [switchboards],
  )
  // Loading state and records come from the extensions query alone. `getSearchText` decides what
  // the search field can find.
  const list = useClientSideRecordList({
    query: extensions,
    records: extensions.data,
    readText: getSearchText,
  })
  // Three states share this value: `undefined` keeps the dialog closed, 'new' opens it empty, and
  // an extension opens it for editing. The dialog itself gets `undefined` for 'new', so `open` has
  // to be passed separately.
  const [editedExtension, setEditedExtension] = useState<Extension | 'new'>()
  // Holds the whole record rather than a flag, because the delete dialog receives the switchboard
  // itself. `undefined` means that none is chosen.
  const [extensionToDelete, setExtensionToDelete] = useState<Extension>()
  // These parts belong together: the list, the clicked button and the delete dialog must all be
  // connected to the same hook for the focus to be placed after a deletion.
  const { listRef, buttonRef, handleOpen, handleDeleted, getFinalFocus } = useFocusAfterCardDeletion()
  // The delete button is hidden only if `can_delete` is explicitly false; an extension without
  // permissions data still shows it. An extension without a name gets a substitute text, as its
  // link would otherwise be empty.
  return (
    <>
      <CardList
        listRef={listRef}
        title={t('switchboard.list.title')}
        subtitle={t('switchboard.list.subtitle')}
        list={list}
        search={{
          label: t('switchboard.list.search.placeholder'),
          placeholder: t('switchboard.list.search.placeholder'),
        }}
        actions={
          <VantriButton leftIcon={Plus} onClick={() => setEditedExtension('new')}>
            {t('switchboard.list.newSwitchboard')}
          </VantriButton>
        }
        errorTitle={t('switchboard.list.grid.errorLoading')}
        emptyState={
          <EmptyState
            icon={<Workflow size={32} aria-hidden />}
            title={t('switchboard.list.empty.noDataTitle')}
            description={t('switchboard.list.empty.noDataDescription')}
          />
        }
        noResults={{
          title: t('switchboard.list.empty.noSearchResultsTitle'),
          description: t('switchboard.list.empty.noSearchResultsDescription'),
        }}
        renderCard={extension => (
          <>
            <Link to={`${AppRoute.SWITCHBOARDS}/${extension.id}`}>
              {extension.name || t('switchboard.core.unnamed')}
            </Link>
            <span>{extension.number}</span>
            <span className={styles.date}>
              {t('switchboard.list.card.lastUpdated')}{' '}
              {formatDateTime(changedAt.get(extension.id) ?? extension.updated_at)}
            </span>
            <div className={styles.actions}>
              <IconButton
                actionIcon={Pencil}
                variant={IconButtonVariant.Default_100}
                size="sm"
                tooltipText={t('switchboard.list.card.editAria')}
                ariaLabel={`${t('switchboard.list.card.editAria')}: ${extension.name}`}
                onClick={() => setEditedExtension(extension)}
              />
              {extension.permissions?.can_delete !== false && (
                <IconButton
                  actionIcon={Trash2}
                  variant={IconButtonVariant.Destructive_000}
                  size="sm"
                  tooltipText={t('switchboard.list.card.deleteAria')}
                  ariaLabel={`${t('switchboard.list.card.deleteAria')}: ${extension.name}`}
                  onClick={({ currentTarget }) => {
                    // `currentTarget` is the button even if the click lands on the icon inside it.
                    // It's handed over before the state change that passes the switchboard to the
                    // dialog.
                    handleOpen(currentTarget)
                    setExtensionToDelete(extension)
                  }}
                />
              )}
            </div>
          </>
        )}
      />
      <SwitchboardDialog
        pbxId={pbxId}
        extension={editedExtension === 'new' ? undefined : editedExtension}
        open={editedExtension !== undefined}
        onClose={() => setEditedExtension(undefined)}
        onCreated={id => navigate(`${AppRoute.SWITCHBOARDS}/${id}`)}
      />
      <DeleteSwitchboardDialog
        switchboard={extensionToDelete}
        buttonRef={buttonRef}
        finalFocusEl={getFinalFocus}
        onClose={() => setExtensionToDelete(undefined)}
        onDeleted={handleDeleted}
      />
    </>
  )
}

/**
 * The line break keeps name and number apart. Joined directly, "Sales" and "101" would contain
 * "s1", which is in neither of them. Defined outside the component, the function stays the same
 * between renders.
 */
function getSearchText({ name, number }: Extension): string {
  return `${name}\n${number}`
}
