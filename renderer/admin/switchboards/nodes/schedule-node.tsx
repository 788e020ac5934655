import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { schedulesWithIdAndUuidQuery } from '@/core/records/schedules'
import { type NodeComponentProps, useFlowEditorContext, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { NodeSelectField } from './pickers'

export function ScheduleNode({ node }: NodeComponentProps<'schedule'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const schedules = useQuery(schedulesWithIdAndUuidQuery(useFlowEditorContext().pbxId))
  return (
    <NodeFrame
      node={node}
      isConfigured={node.data.scheduleId !== null}
      outputLabels={{
        whenOpen: t('switchboard.nodes.schedule.open'),
        whenClosed: t('switchboard.nodes.schedule.closed'),
        holiday: t('switchboard.nodes.schedule.holiday'),
      }}
    >
      <NodeSelectField
        label={t('switchboard.core.scheduleLabel')}
        placeholder={t('switchboard.core.selectSchedule')}
        error={node.data.validationErrors?.scheduleId}
        value={node.data.scheduleId}
        options={{
          ...schedules,
          data: schedules.data?.map(({ id, name }) => ({ id: String(id), label: name })),
        }}
        onSelect={scheduleId => {
          const schedule = schedules.data?.find(({ id }) => String(id) === scheduleId)
          change({ scheduleId, scheduleUuid: schedule?.uuid ?? null })
        }}
      />
    </NodeFrame>
  )
}
