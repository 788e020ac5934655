import { useTranslation } from 'react-i18next'
import { type NodeComponentProps, useSettings } from './board'
import { NodeFrame } from './node-frame'
import { TypedField } from './typed-fields'
import { WebhookHelp } from './webhook-help'

export function WebhookNode({ node }: NodeComponentProps<'webhook'>) {
  const { t } = useTranslation()
  const change = useSettings(node)
  return (
    <NodeFrame node={node} status={<WebhookHelp />} hasDefaultOutput>
      <TypedField
        label={t('switchboard.nodes.webhook.notifyUrl')}
        placeholder={t('switchboard.nodes.webhook.notifyUrlPlaceholder')}
        inputMode="url"
        value={node.data.url}
        onCommit={text => change({ url: text.trim() || null })}
      />
    </NodeFrame>
  )
}
