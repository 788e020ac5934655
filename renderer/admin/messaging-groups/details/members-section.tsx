/*
 * Shows two panes, one with the group's members and one with the active lines that can still join,
 * and moves lines between them. The second pane holds no data of its own: it is the lines query
 * minus the extension ids in the members query, so refetching the members updates both sides.
 * Adding and removing are separate mutations that share one busy flag, which disables the row
 * buttons in both panes while either is pending. Each click first records where the focus should
 * go, then starts the mutation, and an effect applies that target after a later render.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { Minus, Plus } from 'lucide-react'
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { allExtensionsQuery, isInactiveExtension } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { formatDateTime } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SearchInput } from '@/ui/search/search-input'
import { AlertBanner } from '@/ui/text/alert-banner'
import {
  addLineToMessageGroup,
  messageGroupMembersQuery,
  removeMemberFromMessageGroup,
} from '../group-queries'
import styles from './group-details.module.css'

interface MembersSectionProps {
  pbxId: number
  groupId: number
}

/** Lists the members of a group beside the lines that can be added. Each change is saved immediately. */
export function MessageGroupMembersSection({ pbxId, groupId }: MembersSectionProps) {
  const { t } = useTranslation()
  const [search, setSearch] = useState('')
  const members = useQuery(messageGroupMembersQuery(pbxId, groupId))
  // The select function is a module constant, so React Query reuses its result while the fetched
  // lines stay the same. That keeps `lines.data` stable for the memo below; an inline function
  // would filter again on each render.
  const lines = useQuery({ ...allExtensionsQuery(pbxId, ExtensionType.Line), select: filterActiveLines })
  const available = useMemo(() => {
    const memberLineIds = new Set(members.data?.map(({ extension_id }) => extension_id))
    return (lines.data ?? []).filter(({ id }) => !memberLineIds.has(id))
  }, [members.data, lines.data])
  // Kept apart from `available`, because the count in the title and the choice between the two
  // empty texts depend on the list before the search is applied.
  const matchingLines = available.filter(({ name, number }) => someTextMatchesSearch(search, name, number))

  // The request function settles only after the members have been refetched, so the mutation stays
  // pending until then and the success toast appears when the new list is already there.
  const add = useMutation({
    mutationFn: (lineId: number) => addLineToMessageGroup(pbxId, groupId, lineId),
    onSuccess: () => showSuccessToast({ message: t('messaging.detail.toast.memberAddedTitle') }),
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('messaging.detail.toast.memberAddFailedTitle'),
        defaultDescription: t('messaging.detail.toast.memberAddFailedDescription'),
      }),
  })
  // Takes the id of the membership, not the `extension_id` of the line that the add mutation works
  // with.
  const remove = useMutation({
    mutationFn: (memberId: number) => removeMemberFromMessageGroup(memberId),
    onSuccess: () => showSuccessToast({ message: t('messaging.detail.toast.memberRemovedTitle') }),
    onError: failure =>
      showApiErrorToast(failure, { title: t('messaging.detail.toast.memberRemoveFailedTitle') }),
  })
  const isBusy = add.isPending || remove.isPending

  // The pressed button disappears with its row, so the focus moves to a neighboring row.
  const panes = useRef<HTMLDivElement>(null)
  // A ref rather than state, because recording the target must not cause a render of its own.
  const nextFocusTarget = useRef<HTMLElement>(undefined)
  // Runs after every render, since no single dependency tells when the row has gone. It does
  // nothing while some element still has the focus, so it doesn't pull users away from a field
  // they have moved to meanwhile.
  useEffect(() => {
    if (document.activeElement !== document.body || !nextFocusTarget.current) return
    // The recorded element can be gone too, for example when the last row gives way to the empty
    // text. The first input inside the panes is the fallback.
    const next = nextFocusTarget.current.isConnected
      ? nextFocusTarget.current
      : panes.current?.querySelector('input')
    // Cleared before focusing, so that one click moves the focus at most once.
    nextFocusTarget.current = undefined
    next?.focus()
  })
  // The neighbor has to be looked up before the action starts, while the row is still in the
  // document. Without a neighbor the button itself is stored: it is still connected if the request
  // fails, and otherwise leads the effect to its fallback.
  const runAndMoveFocus = (button: HTMLElement, action: () => void) => {
    nextFocusTarget.current = findFocusAfterRowRemoval(button) ?? button
    action()
  }

  const columns = [t('messaging.members.columnName'), t('messaging.members.columnExtension')]
  return (
    <div ref={panes} className={styles.members}>
      {members.data?.length === 0 && (
        <AlertBanner role="status">{t('messaging.detail.noMembersWarning')}</AlertBanner>
      )}
      <Pane title={t('messaging.members.groupMembersTitle')} count={members.data?.length}>
        <QueryContent query={members}>
          {loadedMembers =>
            loadedMembers.length === 0 ? (
              <p className={styles.none}>{t('messaging.members.emptyGroup')}</p>
            ) : (
              <ScrollingTable
                label={t('messaging.members.groupMembersTitle')}
                headers={renderHeaders([...columns, t('messaging.members.columnAdded'), ''])}
                columnWidths="1fr 5rem 10rem 2.5rem"
                itemData={loadedMembers}
                getItemKey={({ id }) => id}
                onBuildItemContent={(_index, { id, extension_name, extension_number, created_at }) => [
                  <td key="name">{extension_name}</td>,
                  <td key="number">{extension_number}</td>,
                  <td key="added">{formatDateTime(created_at)}</td>,
                  <td key="remove">
                    <IconButton
                      size="sm"
                      variant={IconButtonVariant.Destructive_000}
                      actionIcon={Minus}
                      ariaLabel={`${t('messaging.members.removeMemberAria')}: ${extension_name}`}
                      disabled={isBusy}
                      onClick={event => runAndMoveFocus(event.currentTarget, () => remove.mutate(id))}
                    />
                  </td>,
                ]}
              />
            )
          }
        </QueryContent>
      </Pane>
      <Pane
        title={t('messaging.members.availableMembersTitle')}
        count={members.data && lines.data && available.length}
        search={
          <SearchInput
            className={styles.search}
            inputLabel={t('messaging.members.searchPlaceholder')}
            placeholder={t('messaging.members.searchPlaceholder')}
            value={search}
            onChange={({ label }) => setSearch(label)}
          />
        }
      >
        {/* Which lines can be added is unknown until the members have loaded. */}
        <QueryContent
          query={members.data ? lines : { ...lines, data: undefined }}
          notFound={<p className={styles.none}>{t('messaging.members.emptyAvailable')}</p>}
        >
          {() =>
            matchingLines.length === 0 ? (
              <p className={styles.none}>
                {t(`messaging.members.${available.length === 0 ? 'emptyAvailable' : 'noSearchResults'}`)}
              </p>
            ) : (
              <ScrollingTable
                label={t('messaging.members.availableMembersTitle')}
                headers={renderHeaders([...columns, ''])}
                columnWidths="1fr 5rem 2.5rem"
                itemData={matchingLines}
                getItemKey={({ id }) => id}
                onBuildItemContent={(_index, { id, name, number }) => [
                  <td key="name">{name}</td>,
                  <td key="number">{number}</td>,
                  <td key="add">
                    <IconButton
                      size="sm"
                      variant={IconButtonVariant.Default_100}
                      actionIcon={Plus}
                      ariaLabel={`${t('messaging.members.addMemberAria')}: ${name}`}
                      disabled={isBusy}
                      onClick={event => runAndMoveFocus(event.currentTarget, () => add.mutate(id))}
                    />
                  </td>,
                ]}
              />
            )
          }
        </QueryContent>
      </Pane>
    </div>
  )
}

interface PaneProps {
  title: string
  /** `undefined` until the list has loaded. */
  count: number | undefined
  search?: ReactNode
  children: ReactNode
}

/**
 * Both an unknown count and a count of 0 leave the bare title, while 3 adds "(3)" to it. The title
 * also names the section for assistive technology.
 */
function Pane({ title, count, search, children }: PaneProps) {
  return (
    <section className={styles.pane} aria-label={title}>
      <h3>{count ? `${title} (${count})` : title}</h3>
      {search}
      <div className={styles.rows}>{children}</div>
    </section>
  )
}

/**
 * The label serves as the React key, so the labels of one table must differ. The empty label of
 * the button column may therefore occur only once per table.
 */
function renderHeaders(labels: readonly string[]) {
  return labels.map(label => (
    <th key={label} scope="col">
      {label}
    </th>
  ))
}

const filterActiveLines = (lines: Extension[]) => lines.filter(line => !isInactiveExtension(line))
