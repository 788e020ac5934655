// Snippets in the editor. Saving a snippet closes it at once. If the service rejects it, it opens again as the user
// wrote it, after any other open snippet.
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast } from '@/core/announcements/toasts'
import { isNotFoundError, readErrorMessage } from '@/core/cache/failures'
import { formatApiError } from '@/core/http/api-error-details'
import { type SnippetDraft, saveSnippet } from '@/core/records/snippets'
import { appI18n } from '@/core/texts/app-i18n'

export interface EditedSnippet extends SnippetDraft {
  uuid: string
  /** The PBX whose settings were open. */
  openedOn: number
  /** The reason why the service rejected the snippet. */
  refusal?: string
}

/** The editor shows the first one of the selected PBX. */
const openSnippetsAtom = atom<readonly EditedSnippet[]>([])
let isShown = false
openSnippetsAtom.onMount = change => {
  isShown = true
  return () => {
    isShown = false
    change(snippets => snippets.filter(({ refusal }) => refusal))
  }
}

export function useEditedSnippet(pbxId: number): EditedSnippet | undefined {
  return useAtomValue(openSnippetsAtom).find(({ openedOn }) => openedOn === pbxId)
}

/** The latest pending save of each snippet, by the snippet's id. */
const saves = new Map<number | undefined, { snippet: EditedSnippet; done: Promise<void> }>()

export function openSnippet(openedOn: number, draft: SnippetDraft): void {
  const { id } = draft
  // The list doesn't contain a change that is still being saved. Without `before`, that change isn't mistaken for a
  // colleague's.
  const saving = saves.get(id)?.snippet
  const { name, body, pbxId } = saving ?? draft
  const before = saving ? undefined : { name, body, pbxId }
  change(snippets => [...snippets, { id, name, body, pbxId, before, openedOn, uuid: crypto.randomUUID() }])
}

export function closeSnippet({ uuid }: EditedSnippet): void {
  change(snippets => snippets.filter(other => other.uuid !== uuid))
}

export async function saveAndCloseSnippet(snippet: EditedSnippet): Promise<void> {
  closeSnippet(snippet)
  if (snippet.id === undefined) return save(snippet)
  // The changes of one snippet are sent one after the other, so that the last one wins.
  const earlier = saves.get(snippet.id)?.done ?? Promise.resolve()
  const isLatest = () => saves.get(snippet.id)?.snippet === snippet
  const done = earlier.then(() => save(snippet, isLatest))
  saves.set(snippet.id, { snippet, done })
  await done
  if (isLatest()) saves.delete(snippet.id)
}

async function save(snippet: EditedSnippet, isLatest = () => true): Promise<void> {
  try {
    await saveSnippet(snippet)
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.CreateSnippetSuccess)
  } catch (error) {
    const refusal =
      readErrorMessage(error) || formatApiError(error) || appI18n.t('snippetsSettings.errorWithTimeout')
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.CreateSnippetFailure, {
      error: refusal,
    })
    if (isLatest()) openRefused(snippet, refusal, isNotFoundError(error))
  }
}

function openRefused(snippet: EditedSnippet, refusal: string, hasGone: boolean): void {
  const open = getDefaultStore().get(openSnippetsAtom)
  const reopened = snippet.id !== undefined && open.find(({ id }) => id === snippet.id)
  if (reopened) {
    change(snippets => snippets.map(other => (other === reopened ? { ...other, refusal } : other)))
    return
  }
  if (!isShown || open.length > 0) showErrorToast({ message: refusal })
  // The snippet was deleted in the meantime. Saving it again must create a new one.
  const id = hasGone ? undefined : snippet.id
  change(snippets => [...snippets, { ...snippet, id, refusal }])
}

function change(edit: (snippets: readonly EditedSnippet[]) => readonly EditedSnippet[]): void {
  getDefaultStore().set(openSnippetsAtom, edit)
}
