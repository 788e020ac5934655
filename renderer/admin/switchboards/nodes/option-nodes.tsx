// Nodes with an output for each option: a pressed key, a share of the calls, or a webhook's response.
import { useTranslation } from 'react-i18next'
import { Checkbox } from '@/ui/fields/checkbox'
import { generateNodeOptionId } from '../flow/endpoint-ids'
import {
  clampOptionValueIfNumeric,
  DISTRIBUTION_WEIGHT_LIMITS,
  MENU_REPEAT_LIMITS,
  NODE_TIMEOUT_LIMITS,
  readInteger,
} from '../flow/stored-values'
import { type NodeComponentProps, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { InteractiveWebhookHelp } from './node-variables-help'
import styles from './nodes.module.css'
import { NodeOptionRows } from './option-rows'
import { SoundClipPicker } from './pickers'
import { NodeNumberField, NodeTextField } from './typed-fields'

export function AutoAttendantNode({ node }: NodeComponentProps<'auto_attendant'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const { soundClipId, timeout, repeatTimes, allowExtensionDialing, options } = node.data
  return (
    <NodeFrame
      node={node}
      outputLabels={{
        onTimeout: t('switchboard.nodes.transfer.onTimeout'),
        onInvalid: t('switchboard.nodes.transfer.onInvalid'),
      }}
    >
      <SoundClipPicker value={soundClipId} onSelect={change} />
      <NodeNumberField
        label={t('switchboard.nodes.transfer.timeout')}
        value={timeout}
        limits={NODE_TIMEOUT_LIMITS.auto_attendant}
        isNeverEmpty
        onCommit={seconds => change({ timeout: seconds })}
      />
      <NodeNumberField
        label={t('switchboard.nodes.autoAttendant.repeatTimes')}
        value={repeatTimes}
        limits={MENU_REPEAT_LIMITS}
        isNeverEmpty
        onCommit={times => change({ repeatTimes: times ?? MENU_REPEAT_LIMITS.default })}
      />
      <Checkbox
        checked={allowExtensionDialing}
        onCheckedChange={isAllowed => change({ allowExtensionDialing: isAllowed })}
      >
        {t('switchboard.nodes.autoAttendant.allowExtensionDialing')}
      </Checkbox>
      <NodeOptionRows
        node={node}
        options={options}
        getLabel={({ digit }) => `${t('switchboard.nodes.autoAttendant.press')} ${digit}`}
        renderField={({ digit }, changeOption) => (
          <NodeTextField
            label={t('switchboard.nodes.autoAttendant.press')}
            value={digit}
            maxLength={4}
            onCommit={text => changeOption({ digit: clampOptionValueIfNumeric(text.trim()) })}
          />
        )}
        onAdd={() =>
          change({
            options: [...options, { id: generateNodeOptionId(node.id), digit: findFreeKey(options) }],
          })
        }
        onChange={next => change({ options: next })}
      />
    </NodeFrame>
  )
}

const KEYS = [...'1234567890*#']

function findFreeKey(options: readonly { digit: string }[]): string {
  return KEYS.find(key => !options.some(({ digit }) => digit === key)) ?? ''
}

const TOTAL_PERCENT = 100

export function CallDistributionNode({ node }: NodeComponentProps<'call_distribution'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const { timeout, options } = node.data
  const total = options.reduce((sum, { weight }) => sum + weight, 0)
  const newWeight =
    options.length === 0 ? TOTAL_PERCENT / 2 : Math.floor(TOTAL_PERCENT / (options.length + 1))
  return (
    <NodeFrame node={node}>
      <NodeNumberField
        label={t('switchboard.nodes.transfer.timeout')}
        value={timeout}
        limits={NODE_TIMEOUT_LIMITS.call_distribution}
        isNeverEmpty
        onCommit={seconds => change({ timeout: seconds })}
      />
      <NodeOptionRows
        node={node}
        options={options}
        getLabel={({ weight }) => `${weight} %`}
        renderField={({ weight }, changeOption) => (
          <>
            <NodeNumberField
              label={t('switchboard.nodes.callDistribution.weight')}
              value={weight}
              limits={DISTRIBUTION_WEIGHT_LIMITS}
              isNeverEmpty
              onCommit={next => changeOption({ weight: next ?? DISTRIBUTION_WEIGHT_LIMITS.default })}
            />
            <span>%</span>
          </>
        )}
        onAdd={() =>
          change({
            options: [...options, { id: generateNodeOptionId(node.id), weight: Math.max(1, newWeight) }],
          })
        }
        onChange={next => change({ options: next })}
      />
      {options.length > 0 && total !== TOTAL_PERCENT && (
        <p className={styles.warning}>{t('switchboard.nodes.callDistribution.weightWarning', { total })}</p>
      )}
    </NodeFrame>
  )
}

export function InteractiveWebhookNode({ node }: NodeComponentProps<'interactive_webhook'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const { url, allowExtensionAsOption, options } = node.data
  const highest = Math.max(0, ...options.map(({ value }) => readInteger(value) ?? 0))
  return (
    <NodeFrame
      node={node}
      status={<InteractiveWebhookHelp />}
      outputLabels={{
        onTimeout: t('switchboard.nodes.transfer.onTimeout'),
        onInvalid: t('switchboard.nodes.transfer.onInvalid'),
      }}
    >
      <NodeTextField
        label={t('switchboard.nodes.interactiveWebhook.url')}
        placeholder={t('switchboard.nodes.interactiveWebhook.urlPlaceholder')}
        inputMode="url"
        value={url}
        onCommit={text => change({ url: text.trim() || null })}
      />
      <Checkbox
        checked={allowExtensionAsOption}
        onCheckedChange={isAllowed => change({ allowExtensionAsOption: isAllowed })}
      >
        {t('switchboard.nodes.interactiveWebhook.allowExtensionAsOption')}
      </Checkbox>
      <NodeOptionRows
        node={node}
        options={options}
        getLabel={({ value }) => `${t('switchboard.nodes.interactiveWebhook.option')} ${value}`}
        renderField={({ value }, changeOption) => (
          <NodeTextField
            label={t('switchboard.nodes.interactiveWebhook.option')}
            placeholder={t('switchboard.nodes.interactiveWebhook.optionPlaceholder')}
            value={value}
            inputMode="numeric"
            onCommit={text => changeOption({ value: clampOptionValueIfNumeric(text.trim()) })}
          />
        )}
        onAdd={() =>
          change({ options: [...options, { id: generateNodeOptionId(node.id), value: String(highest + 1) }] })
        }
        onChange={next => change({ options: next })}
      />
    </NodeFrame>
  )
}
