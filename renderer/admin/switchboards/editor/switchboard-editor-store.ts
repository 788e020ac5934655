// The editing state of one switchboard: the drawing, the stored version that it is based on, and whether it is saved.
// It doesn't depend on React.
import type { Switchboard } from '@/core/service/switchboard'
import { SwitchboardCanvasStore } from '../drawing/switchboard-canvas-store'
import type { FlowData } from '../flow/flow'
import { getFlowFingerprint } from '../flow/flow-fingerprint'
import type { TextSenderGroup } from '../flow/node-settings'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { resolveInitialFlowData } from './first-flow'
import { isLaterDate, savedSnapshotStore, switchboardDraftStore } from './switchboard-drafts'

interface WorkState {
  /** The version with which the drawing is compared to find changes. */
  saved: FlowData
  /** The date of the stored version that the drawing is based on. */
  updatedAt: string
  /** Whether the service had a later version when the work was loaded. */
  isOutdated: boolean
  isOldFormat: boolean
  isSaving: boolean
  /** The drawing that was sent without receiving a response. The service may have stored it. */
  unconfirmed?: FlowData | undefined
}

type Groups = readonly TextSenderGroup[] | undefined

/** Used until the message groups have loaded. */
const NO_GROUPS: readonly TextSenderGroup[] = []

export class SwitchboardEditorStore {
  readonly id: number
  readonly drawing: SwitchboardCanvasStore
  /** Replaced by another object with each change. */
  state: WorkState
  readonly #watchers = new Set<() => void>()
  readonly #signatures = new WeakMap<FlowData, { groups: Groups; signature: string | undefined }>()

  constructor(id: number, first: Switchboard) {
    const { flow, saved, updatedAt, isOldFormat } = resolveInitialFlowData(id, first)
    this.id = id
    this.drawing = new SwitchboardCanvasStore(flow)
    const isOutdated = isLaterDate(first.updated_at, updatedAt)
    this.state = { saved, updatedAt, isOutdated, isOldFormat, isSaving: false }
  }

  readonly watch = (watcher: () => void): (() => void) => {
    this.#watchers.add(watcher)
    return () => this.#watchers.delete(watcher)
  }

  hasChanges(groups: Groups): boolean {
    const { flow } = this.drawing
    const { saved } = this.state
    return flow !== saved && this.#sign(flow, groups ?? NO_GROUPS) !== this.#sign(saved, groups ?? NO_GROUPS)
  }

  /** Returns whether a colleague saved this version. The service may change the date of an unchanged version. */
  isNews({ updated_at, json_data }: Switchboard, groups: Groups): boolean {
    const { updatedAt, isOutdated, saved, unconfirmed } = this.state
    if (!isLaterDate(updated_at, updatedAt)) return false
    if (isOutdated) return true
    const signature = getFlowFingerprint(parseSwitchboardData(json_data).flow, groups)
    return ![saved, unconfirmed].some(flow => flow && this.#sign(flow, groups) === signature)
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
  handleSaved(sent: FlowData, updatedAt: string): void {
    savedSnapshotStore.write(this.id, { flow: sent, savedAt: Date.now(), updatedAt })
    this.#update({ saved: sent, updatedAt, isOutdated: false, unconfirmed: undefined })
  }

  handleFailure(sent: FlowData): void {
    this.#update({ unconfirmed: sent })
  }

  #sign(flow: FlowData, groups: Groups): string | undefined {
    const known = this.#signatures.get(flow)
    if (known && known.groups === groups) return known.signature
    const signature = getFlowFingerprint(flow, groups)
    this.#signatures.set(flow, { groups, signature })
    return signature
  }

  #update(changes: Partial<WorkState>): void {
    this.state = { ...this.state, ...changes }
    for (const watcher of this.#watchers) watcher()
  }
}
