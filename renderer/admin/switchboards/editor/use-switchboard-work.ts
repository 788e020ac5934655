// The work on one switchboard: what is drawn, whether it is saved, and what a colleague has done to it meanwhile.
import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { showRefusalToast } from '@/core/page/refusal-toast'
import { showErrorToast, showInfoToast, showSuccessToast } from '@/core/page/toasts'
import { useUnsavedWork } from '@/core/page/unsaved-work'
import { messageGroupsQuery } from '@/core/records/message-groups'
import { numberedSchedulesQuery } from '@/core/records/schedules'
import type { Switchboard } from '@/core/service/switchboard'
import { isPageLeaving } from '@/core/session/leave-page'
import { getApiFamilies } from '@/core/session/use-api'
import { SwitchboardDrawing } from '../drawing/switchboard-drawing'
import type { FlowData } from '../flow/flow'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { signFlow } from '../flow/sign-flow'
import { refreshSwitchboards, switchboardQuery } from '../switchboard-queries'
import { resolveInitialFlowData } from './first-flow'
import { drafts, isLater, savedSnapshotStore } from './kept-work'
import { checkFlow } from './save-checks'

const DRAFT_PAUSE_MS = 300

export function useSwitchboardWork(pbxId: number, first: Switchboard) {
  const { t } = useTranslation()
  const id = first.extension_dial_plan
  const [start] = useState(() => resolveInitialFlowData(first))
  const [drawing] = useState(() => new SwitchboardDrawing(start.flow))
  const flow = useSyncExternalStore(drawing.watch, () => drawing.flow)
  /** What the changes are measured by, and the version that they were begun on: a draft may be older than that. */
  const [base, setBase] = useState({
    flow: start.saved,
    updatedAt: start.updatedAt,
    isOutdated: isLater(first.updated_at, start.updatedAt),
  })
  const [isOldFormat, setIsOldFormat] = useState(start.isOldFormat)
  const [isSaving, setIsSaving] = useState(false)
  const isUnderWay = useRef(false)

  const { data: groups } = useQuery(messageGroupsQuery(pbxId))
  const { data: schedules } = useQuery(numberedSchedulesQuery(pbxId))
  const scheduleNames = useMemo(
    () => new Map((schedules ?? []).map(schedule => [String(schedule.id), schedule.name])),
    [schedules],
  )
  const savedSignature = useMemo(() => signFlow(base.flow, groups), [base.flow, groups])
  // Work is work, also while the message groups can't be had.
  const savedWork = useMemo(() => signFlow(base.flow, groups ?? []), [base.flow, groups])
  const isWork = (drawn: FlowData) => drawn !== base.flow && signFlow(drawn, groups ?? []) !== savedWork
  const drawnWork = useMemo(() => signFlow(flow, groups ?? []), [flow, groups])
  const hasChanges = drawnWork !== savedWork

  /** May be stored all the same: in an outage only the answer is lost. It is no colleague's, then. */
  const [failedToSave, setFailedToSave] = useState<FlowData>()
  const failedSignature = useMemo(
    () => failedToSave && signFlow(failedToSave, groups),
    [failedToSave, groups],
  )

  const { data: stored = first } = useQuery(switchboardQuery(pbxId, id))
  /** The service may date a version anew without another word in it. */
  const isNews = (version: Switchboard): boolean => {
    if (!isLater(version.updated_at, base.updatedAt)) return false
    if (base.isOutdated) return true
    const signature = signFlow(parseSwitchboardData(version.json_data).flow, groups)
    return signature !== savedSignature && signature !== failedSignature
  }
  const hasNews = !isSaving && isNews(stored)
  const hasConflict = hasNews && hasChanges

  const load = (version: Switchboard) => {
    const read = parseSwitchboardData(version.json_data)
    drafts.clear(id)
    savedSnapshotStore.clear(id)
    drawing.load(read.flow)
    setIsOldFormat(read.isOldFormat)
    setBase({ flow: read.flow, updatedAt: version.updated_at, isOutdated: false })
    setFailedToSave(undefined)
  }
  const tellNewer = () =>
    showInfoToast({
      message: t('switchboard.edit.refresh.newerVersionTitle'),
      description: t('switchboard.edit.refresh.newerVersionDescription'),
    })
  const takeLatest = () => {
    load(stored)
    tellNewer()
  }
  const followColleague = useEffectEvent(takeLatest)
  useEffect(() => {
    if (hasNews && !hasChanges) followColleague()
  }, [hasNews, hasChanges])

  // A reload, a crash or an expired session finds the work again.
  const keepDraft = useEffectEvent(() => {
    if (isWork(drawing.flow))
      drafts.write(id, { flow: drawing.flow, savedAt: Date.now(), updatedAt: base.updatedAt })
    else drafts.clear(id)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is kept
  useEffect(() => {
    const timer = setTimeout(keepDraft, DRAFT_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [flow, hasChanges])
  /** Counts also what somebody is still typing. */
  const hasWork = (): boolean => {
    const field = takeTypedText()
    field?.focus()
    return isWork(drawing.flow)
  }
  useUnsavedWork(hasChanges)
  const askBeforeUnload = useEffectEvent((event: BeforeUnloadEvent) => {
    if (hasWork() && !isPageLeaving()) event.preventDefault()
    keepDraft()
  })
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => askBeforeUnload(event)
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [])

  const refuse = (description: string): false => {
    showErrorToast({ message: t('switchboard.edit.save.cannotSave'), description })
    return false
  }

  const showSaveError = (failure: unknown): false => {
    showRefusalToast(failure, {
      title: t('switchboard.edit.save.failed'),
      otherwise: t('switchboard.edit.save.unexpectedError'),
    })
    return false
  }

  const send = async (sent: FlowData, document: object): Promise<boolean> => {
    try {
      const saved = takeAnswer(
        await getApiFamilies().switchboard.updateSwitchboard(id, {
          extension_dial_plan: id,
          json_data: [document],
        }),
      )
      setBase({ flow: sent, updatedAt: saved.updated_at, isOutdated: false })
      setFailedToSave(undefined)
      savedSnapshotStore.write(id, { flow: sent, savedAt: Date.now(), updatedAt: saved.updated_at })
      queryClient.setQueryData(switchboardQuery(pbxId, id).queryKey, saved)
      refreshSwitchboards(pbxId)
      showSuccessToast({ message: t('switchboard.edit.save.success') })
      return true
    } catch (failure) {
      setFailedToSave(sent)
      return showSaveError(failure)
    }
  }

  /** Tells whether it was saved. What is changed while it runs stays, unsaved. */
  const save = async (): Promise<boolean> => {
    if (isUnderWay.current || hasConflict) return false
    takeTypedText()
    isUnderWay.current = true
    setIsSaving(true)
    try {
      // Without its answer a colleague's version might be overwritten unseen.
      const latest = await queryClient.fetchQuery({
        ...switchboardQuery(pbxId, id),
        staleTime: 0,
        retry: false,
      })
      if (latest.extension_dial_plan !== id) return refuse(t('switchboard.edit.save.targetMismatch'))
      // The question about it follows.
      if (isNews(latest)) return false
      const sent = drawing.flow
      if (signFlow(sent, groups) === undefined) return refuse(t('common.genericError'))
      const checked = checkFlow(sent, groups ?? [], { t, scheduleNames })
      if ('routing' in checked) return await send(sent, checked.routing)
      if (checked.errors) drawing.setErrors(checked.errors)
      return refuse(checked.reason)
    } catch (failure) {
      return showSaveError(failure)
    } finally {
      isUnderWay.current = false
      setIsSaving(false)
    }
  }

  return {
    drawing,
    flow,
    isOldFormat,
    hasChanges,
    hasWork,
    isSaving,
    hasConflict,
    scheduleNames,
    save,
    /** The colleague's version is known now, and is what the next save takes the place of. */
    keepMine: () => {
      const { flow: theirs } = parseSwitchboardData(stored.json_data)
      setBase({ flow: theirs, updatedAt: stored.updated_at, isOutdated: false })
    },
    takeLatest,
    revert: () => {
      drafts.clear(id)
      drawing.load(base.flow)
      showSuccessToast({
        message: t('switchboard.edit.revert.success'),
        description: t('switchboard.edit.revert.successDescription'),
      })
    },
    forget: () => {
      drafts.clear(id)
      savedSnapshotStore.clear(id)
    },
  }
}

/** A field that somebody is still in hands its text over. */
function takeTypedText(): HTMLElement | undefined {
  const field = document.activeElement
  if (!(field instanceof HTMLElement) || !field.matches('input, select, textarea')) return undefined
  field.blur()
  return field
}
