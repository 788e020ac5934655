import { Plus, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { FlowNode, NodeOption } from '../flow/flow'
import styles from './nodes.module.css'
import { NodeOutput } from './outputs'

interface NodeOptionRowsProps<Value extends NodeOption> {
  node: FlowNode
  options: readonly Value[]
  getLabel: (option: Value) => string
  renderField: (option: Value, change: (next: Partial<Value>) => void) => ReactNode
  onAdd: () => void
  onChange: (options: Value[]) => void
}

/** The options of a node, each with a field and an output. Removing an option removes its connection. */
export function NodeOptionRows<Value extends NodeOption>({
  node,
  options,
  getLabel,
  renderField,
  onAdd,
  onChange,
}: NodeOptionRowsProps<Value>) {
  const { t } = useTranslation()
  return (
    <>
      {options.map(option => (
        <div key={option.id} className={styles.option}>
          {renderField(option, next =>
            onChange(options.map(other => (other === option ? { ...option, ...next } : other))),
          )}
          <IconButton
            actionIcon={X}
            variant={IconButtonVariant.Default_100}
            size="xs"
            tooltipText={t('switchboard.nodes.common.removeOption')}
            onClick={() => onChange(options.filter(other => other !== option))}
          />
          <NodeOutput node={node} handle={option.id} label={getLabel(option)} isLabelHidden />
        </div>
      ))}
      <VantriButton variant={ButtonVariant.Default_100} size="sm" leftIcon={Plus} onClick={onAdd}>
        {t('switchboard.nodes.common.addOption').replace(/^\+\s*/, '')}
      </VantriButton>
    </>
  )
}
