// Selects what the editor opens: the stored switchboard, or newer work that this tab has stored.
import type { Switchboard } from '@/core/service/switchboard'
import type { FlowData } from '../flow/flow'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { savedSnapshotStore, switchboardDraftStore } from './switchboard-drafts'

interface InitialFlowData {
  flow: FlowData
  /** The version with which the drawing is compared to find changes. */
  saved: FlowData
  /** The date of the stored version that the work is based on. The service may have a later one. */
  updatedAt: string
  isOldFormat: boolean
}

export function resolveInitialFlowData(id: number, { json_data, updated_at }: Switchboard): InitialFlowData {
  const { flow: stored, isOldFormat } = parseSwitchboardData(json_data)
  const serverVersion = { flow: stored, saved: stored, updatedAt: updated_at, isOldFormat }
  if (isOldFormat) return serverVersion
  const snapshot = savedSnapshotStore.read(id, updated_at)
  const draft = switchboardDraftStore.read(id)
  const saved = snapshot?.flow ?? stored
  if (draft && draft.savedAt > (snapshot?.savedAt ?? 0)) {
    return { flow: draft.flow, saved, updatedAt: draft.updatedAt, isOldFormat }
  }
  return snapshot ? { flow: saved, saved, updatedAt: snapshot.updatedAt, isOldFormat } : serverVersion
}
