import { Handle, Position } from '@xyflow/react'
import { Maximize2, Minimize2, Trash2 } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import type { FlowNode } from '../flow/flow'
import { getStoredNodeKind } from '../flow/flow'
import { getFixedNodeHandles } from '../flow/node-types'
import { useFlowEditorContext, useFlowIndexValue } from './flow-editor-context'
import { formatNodeName } from './node-names'
import styles from './nodes.module.css'
import { NodeOutput } from './outputs'

interface NodeFrameProps {
  node: FlowNode
  /** Shown beside the name. */
  status?: ReactNode
  /** Whether a value is selected. Until then, a button is shown in place of the fields. */
  isConfigured?: boolean
  /** Called when the user opens the hidden fields, to store their defaults. */
  onConfigure?: () => void
  minimized?: { isOn: boolean; onChange: (isOn: boolean) => void }
  /** `false` if the path of a call ends here, or continues only from named outputs. */
  hasDefaultOutput?: boolean
  /** Replaces the stored labels of fixed outputs. The keys are their handles. */
  outputLabels?: Record<string, string>
  children?: ReactNode
}

/** A node on the canvas, with a header, its fields, its input and its outputs. */
export function NodeFrame({
  node,
  status,
  isConfigured = true,
  onConfigure,
  minimized,
  hasDefaultOutput = false,
  outputLabels = {},
  children,
}: NodeFrameProps) {
  const { t } = useTranslation()
  const { isReadOnly, confirmDeletion } = useFlowEditorContext()
  const number = useFlowIndexValue(({ findNumber }) => findNumber(node.id))
  const isReached = useFlowIndexValue(flowIndex => flowIndex.isReached(node.id))
  const name = formatNodeName(t, node, number)
  const fixedOutputs = getFixedNodeHandles(getStoredNodeKind(node)).map(({ handle, anchor, label }) => (
    <NodeOutput
      key={handle}
      node={node}
      handle={handle}
      label={outputLabels[handle] ?? label}
      side={anchor === 'TopLeft' ? 'left' : 'right'}
    />
  ))
  return (
    <section aria-label={name} className={styles.node} data-type={node.type}>
      {node.type !== 'start' && (
        <Handle
          type="target"
          position={Position.Left}
          // An existing connection is moved by its own end instead.
          isConnectableStart={!isReached}
          title={t('switchboard.core.drop')}
          className={styles.handle}
        />
      )}
      <header className={styles.header}>
        <h3>{name}</h3>
        {status}
        {minimized && (
          <IconButton
            className="nodrag"
            actionIcon={minimized.isOn ? Maximize2 : Minimize2}
            variant={IconButtonVariant.Default_100}
            size="xs"
            tooltipText={t(minimized.isOn ? 'switchboard.core.expand' : 'switchboard.core.minimize')}
            onClick={() => minimized.onChange(!minimized.isOn)}
          />
        )}
        {node.type !== 'start' && !isReadOnly && (
          <IconButton
            className="nodrag"
            actionIcon={Trash2}
            variant={IconButtonVariant.Default_100}
            size="xs"
            tooltipText={t('switchboard.core.deleteNodeAria')}
            onClick={() => confirmDeletion(node)}
          />
        )}
      </header>
      {children && (
        <fieldset ref={watchOptions} className={`${styles.fields} nodrag nowheel`} disabled={isReadOnly}>
          <Fields isConfigured={isConfigured} onConfigure={onConfigure}>
            {children}
          </Fields>
        </fieldset>
      )}
      {fixedOutputs}
      {hasDefaultOutput && (
        <NodeOutput
          node={node}
          handle={node.type === 'dial_by_name' ? 'invalid' : null}
          label={t(
            node.type === 'dial_by_name' ? 'switchboard.nodes.dialByName.invalid' : 'switchboard.core.drag',
          )}
        />
      )}
    </section>
  )
}

function watchOptions(fields: HTMLFieldSetElement) {
  return moveFocusOnRemoval(fields)
}

interface FieldsProps {
  isConfigured: boolean
  onConfigure: (() => void) | undefined
  children: ReactNode
}

function Fields({ isConfigured, onConfigure, children }: FieldsProps) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const fields = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (isOpen) fields.current?.querySelector<HTMLElement>('input, button, select, textarea')?.focus()
  }, [isOpen])
  if (!isConfigured && !isOpen) {
    return (
      <button
        type="button"
        className={styles.placeholder}
        onClick={() => {
          setIsOpen(true)
          onConfigure?.()
        }}
      >
        {t('switchboard.nodes.clickToConfigure')}
      </button>
    )
  }
  return (
    <div ref={fields} className={styles.fieldList}>
      {children}
    </div>
  )
}
