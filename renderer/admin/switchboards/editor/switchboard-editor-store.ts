// The editing state of one switchboard: the drawing, the stored version that it is based on, and whether it is saved.
// The store doesn't depend on React.
import type { Switchboard } from '@/core/service/switchboard'
import { SwitchboardDrawingStore } from '../drawing/switchboard-drawing-store'
import type { FlowData } from '../flow/flow'
import { getFlowFingerprint } from '../flow/flow-fingerprint'
import type { TextSenderGroup } from '../flow/node-settings'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { resolveInitialFlowData } from './first-flow'
import { isLaterDate, savedSnapshotStore, switchboardDraftStore } from './switchboard-drafts'

interface EditorState {
  /** The version with which the drawing is compared to find changes. */
  saved: FlowData
  /** The date of the stored version that the drawing is based on. */
  updatedAt: string
  /** Whether the service had a later version when the work was loaded. */
  isOutdated: boolean
  isOldFormat: boolean
  isSaving: boolean
  /** The drawing that was sent when saving failed. The service may have stored it nevertheless. */
  unconfirmed?: FlowData | undefined
}

type Groups = readonly TextSenderGroup[] | undefined

/** Used until the message groups have loaded. */
const NO_GROUPS: readonly TextSenderGroup[] = []

export class SwitchboardEditorStore {
  readonly id: number
  readonly drawing: SwitchboardDrawingStore
  /** Replaced by another object with each change. */
  state: EditorState
  readonly #watchers = new Set<() => void>()
  readonly #fingerprints = new WeakMap<FlowData, { groups: Groups; fingerprint: string | undefined }>()

  constructor(id: number, initialSwitchboard: Switchboard) {
    const { flow, saved, updatedAt, isOldFormat } = resolveInitialFlowData(id, initialSwitchboard)
    this.id = id
    this.drawing = new SwitchboardDrawingStore(flow)
    const isOutdated = isLaterDate(initialSwitchboard.updated_at, updatedAt)
    this.state = { saved, updatedAt, isOutdated, isOldFormat, isSaving: false }
  }

  readonly watch = (watcher: () => void): (() => void) => {
    this.#watchers.add(watcher)
    return () => this.#watchers.delete(watcher)
  }

  hasChanges(groups: Groups): boolean {
    const { flow } = this.drawing
    const { saved } = this.state
    return (
      flow !== saved &&
      this.#getFingerprint(flow, groups ?? NO_GROUPS) !== this.#getFingerprint(saved, groups ?? NO_GROUPS)
    )
  }

  /** Returns whether a colleague saved this version. The service may change the date of an unchanged version. */
  isNewerVersion({ updated_at, json_data }: Switchboard, groups: Groups): boolean {
    const { updatedAt, isOutdated, saved, unconfirmed } = this.state
    if (!isLaterDate(updated_at, updatedAt)) return false
    if (isOutdated) return true
    const fingerprint = getFlowFingerprint(parseSwitchboardData(json_data).flow, groups)
    return ![saved, unconfirmed].some(flow => flow && this.#getFingerprint(flow, groups) === fingerprint)
  }

  /** Replaces the drawing, and deletes the work that this tab has stored. */
  load({ json_data, updated_at }: Switchboard): void {
    const { flow, isOldFormat } = parseSwitchboardData(json_data)
    this.clearStored()
    this.drawing.load(flow)
    this.#update({
      saved: flow,
      updatedAt: updated_at,
      isOutdated: false,
      isOldFormat,
      unconfirmed: undefined,
    })
  }

  /** Keeps the drawing beside a colleague's version, which the next save replaces. */
  acknowledge({ json_data, updated_at }: Switchboard, groups: Groups): void {
    const { flow } = parseSwitchboardData(json_data)
    this.#update({ saved: flow, updatedAt: updated_at, isOutdated: false })
    this.storeDraft(groups)
  }

  revert(): void {
    switchboardDraftStore.clear(this.id)
    this.drawing.load(this.state.saved)
  }

  /** Stores unsaved changes, so that they survive a reload, a crash or an expired session. */
  storeDraft(groups: Groups): void {
    const { updatedAt } = this.state
    if (this.hasChanges(groups)) {
      switchboardDraftStore.write(this.id, { flow: this.drawing.flow, savedAt: Date.now(), updatedAt })
    } else switchboardDraftStore.clear(this.id)
  }

  clearStored(): void {
    switchboardDraftStore.clear(this.id)
    savedSnapshotStore.clear(this.id)
  }

  setSaving(isSaving: boolean): void {
    this.#update({ isSaving })
  }

  /** Changes that were made since the flow was sent remain unsaved. */
  handleSaved(sentFlow: FlowData, updatedAt: string): void {
    savedSnapshotStore.write(this.id, { flow: sentFlow, savedAt: Date.now(), updatedAt })
    this.#update({ saved: sentFlow, updatedAt, isOutdated: false, unconfirmed: undefined })
  }

  handleFailure(sentFlow: FlowData): void {
    this.#update({ unconfirmed: sentFlow })
  }

  #getFingerprint(flow: FlowData, groups: Groups): string | undefined {
    const cached = this.#fingerprints.get(flow)
    if (cached && cached.groups === groups) return cached.fingerprint
    const fingerprint = getFlowFingerprint(flow, groups)
    this.#fingerprints.set(flow, { groups, fingerprint })
    return fingerprint
  }

  #update(changes: Partial<EditorState>): void {
    this.state = { ...this.state, ...changes }
    for (const watcher of this.#watchers) watcher()
  }
}
