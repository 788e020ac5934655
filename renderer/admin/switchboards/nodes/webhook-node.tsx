import { useTranslation } from 'react-i18next'
import { type NodeComponentProps, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { WebhookHelp } from './node-variables-help'
import { NodeTextField } from './typed-fields'

export function WebhookNode({ node }: NodeComponentProps<'webhook'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  return (
    <NodeFrame node={node} status={<WebhookHelp />} hasDefaultOutput>
      <NodeTextField
        label={t('switchboard.nodes.webhook.notifyUrl')}
        placeholder={t('switchboard.nodes.webhook.notifyUrlPlaceholder')}
        inputMode="url"
        value={node.data.url}
        onCommit={text => change({ url: text.trim() || null })}
      />
    </NodeFrame>
  )
}
