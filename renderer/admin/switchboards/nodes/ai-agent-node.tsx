import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { aiAgentsQuery } from './ai-agents'
import { type NodeComponentProps, useBoard, useSettings } from './board'
import { NodeFrame } from './node-frame'
import { Picker } from './pickers'

export function AiAgentNode({ node }: NodeComponentProps<'ai_agent_v1'>) {
  const { t } = useTranslation()
  const change = useSettings(node)
  const agents = useQuery(aiAgentsQuery(useBoard().pbxId))
  return (
    <NodeFrame node={node} outputLabels={{ onError: t('switchboard.nodes.aiAgent.onError') }}>
      <Picker
        label={t('switchboard.nodes.aiAgent.agentId')}
        placeholder={t('switchboard.nodes.aiAgent.selectAgent')}
        emptyMessage={t('switchboard.nodes.aiAgent.noAgents')}
        required
        error={node.data.validationErrors?.agentId}
        value={node.data.agentId}
        options={{ ...agents, data: agents.data?.map(({ id, agentName }) => ({ id, label: agentName })) }}
        onChoose={agentId => change({ agentId })}
      />
    </NodeFrame>
  )
}
