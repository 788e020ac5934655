import type { ComponentType } from 'react'
import type { FlowNode, FlowNodeOfType } from '../flow/flow'
import type { KnownNodeType } from '../flow/node-types'
import { AiAgentNode } from './ai-agent-node'
import { DayNightNode } from './day-night-node'
import { ExternalTransferNode } from './external-transfer-node'
import type { NodeComponentProps } from './flow-editor-context'
import { AutoAttendantNode, CallDistributionNode, InteractiveWebhookNode } from './option-nodes'
import { ScheduleNode } from './schedule-node'
import {
  ChangeCallerIdNode,
  ConferenceRoomNode,
  DialByNameNode,
  FaxDetectNode,
  HangUpNode,
  JumpToOtherSwitchboardNode,
  QueueNode,
  SoundClipNode,
  StartNode,
  TransferAndContinueNode,
  TransferAndRolloverNode,
  TransferNode,
  UnknownKindNode,
  WaitNode,
} from './simple-nodes'
import { SmsNotificationNode } from './sms-node'
import { LeaveVoicemailNode } from './voicemail-node'
import { WebhookNode } from './webhook-node'

const NODES: { [Type in KnownNodeType]: ComponentType<NodeComponentProps<Type>> } = {
  start: StartNode,
  transfer: TransferNode,
  transfer_and_continue: TransferAndContinueNode,
  transfer_and_rollover: TransferAndRolloverNode,
  queue: QueueNode,
  hang_up: HangUpNode,
  schedule: ScheduleNode,
  auto_attendant: AutoAttendantNode,
  webhook: WebhookNode,
  interactive_webhook: InteractiveWebhookNode,
  sms_notification: SmsNotificationNode,
  external_transfer: ExternalTransferNode,
  leave_voicemail: LeaveVoicemailNode,
  day_night: DayNightNode,
  dial_by_name: DialByNameNode,
  sound_clip: SoundClipNode,
  fax_detect: FaxDetectNode,
  wait: WaitNode,
  jump_to_switchboard: JumpToOtherSwitchboardNode,
  conference_room: ConferenceRoomNode,
  call_distribution: CallDistributionNode,
  change_caller_id: ChangeCallerIdNode,
  ai_agent_v1: AiAgentNode,
}

export function FlowNodeView({ node }: { node: FlowNode }) {
  return node.type === 'unknown' ? <UnknownKindNode node={node} /> : <KnownNode node={node} />
}

function KnownNode<Type extends KnownNodeType>({ node }: { node: FlowNodeOfType<Type> }) {
  const Node: ComponentType<NodeComponentProps<Type>> = NODES[node.type]
  return <Node node={node} />
}
