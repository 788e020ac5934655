import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { aiAgentsQuery } from './ai-agents'
import { type NodeComponentProps, useFlowEditorContext, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { NodeSelectField } from './pickers'

export function AiAgentNode({ node }: NodeComponentProps<'ai_agent_v1'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const agents = useQuery(aiAgentsQuery(useFlowEditorContext().pbxId))
  return (
    <NodeFrame node={node} outputLabels={{ onError: t('switchboard.nodes.aiAgent.onError') }}>
      <NodeSelectField
        label={t('switchboard.nodes.aiAgent.agentId')}
        placeholder={t('switchboard.nodes.aiAgent.selectAgent')}
        emptyMessage={t('switchboard.nodes.aiAgent.noAgents')}
        required
        error={node.data.validationErrors?.agentId}
        value={node.data.agentId}
        options={{ ...agents, data: agents.data?.map(({ id, agentName }) => ({ id, label: agentName })) }}
        onSelect={agentId => change({ agentId })}
      />
    </NodeFrame>
  )
}
