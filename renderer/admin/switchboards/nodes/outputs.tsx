import { Handle, Position } from '@xyflow/react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { FlowNode } from '../flow/flow'
import { useFlowEditorContext, useFlowIndexValue } from './flow-editor-context'
import { formatNodeName } from './node-names'
import styles from './nodes.module.css'

interface NodeOutputProps {
  node: FlowNode
  handle: string | null
  label: string
  side?: 'left' | 'right'
  /** Hides the label where a field already identifies the output. */
  isLabelHidden?: boolean
}

/** An output. It is connected by dragging to the next node, or by selecting that node by name. */
export function NodeOutput({ node, handle, label, side = 'right', isLabelHidden = false }: NodeOutputProps) {
  return (
    <div className={styles.output} data-side={side}>
      <TargetSelect node={node} handle={handle} label={label} />
      <span className={isLabelHidden ? 'visually-hidden' : styles.outputLabel} aria-hidden>
        {label}
      </span>
      <Handle
        type="source"
        id={handle}
        position={side === 'left' ? Position.Left : Position.Right}
        title={label}
        className={styles.handle}
      />
    </div>
  )
}

/** Selects the next node by keyboard. It appears on focus, and doesn't list the other nodes before that. */
function TargetSelect({ node, handle, label }: Pick<NodeOutputProps, 'node' | 'handle' | 'label'>) {
  const { t } = useTranslation()
  const { drawing, isReadOnly, connect } = useFlowEditorContext()
  const [hasFocus, setHasFocus] = useState(false)
  const current = useFlowIndexValue(({ findEdge }) => findEdge(node.id, handle))
  const number = useFlowIndexValue(({ findNumber }) => findNumber(node.id))
  if (isReadOnly) return null
  const { flow, flowIndex } = drawing
  const listedNodes = flow.nodes.filter(({ id, type }) =>
    hasFocus ? type !== 'start' : id === current?.target,
  )
  return (
    <select
      aria-label={t('switchboard.core.leadsTo', { output: label, node: formatNodeName(t, node, number) })}
      className={styles.targets}
      value={current?.target ?? ''}
      onFocus={() => setHasFocus(true)}
      onBlur={() => setHasFocus(false)}
      onChange={({ currentTarget: { value: target } }) => {
        if (target) connect({ source: node.id, target, sourceHandle: handle })
        else if (current) drawing.disconnect(current.id)
      }}
    >
      <option value="">{t('switchboard.core.leadsNowhere')}</option>
      {listedNodes.map(other => (
        <option key={other.id} value={other.id}>
          {formatNodeName(t, other, flowIndex.findNumber(other.id))}
        </option>
      ))}
    </select>
  )
}
