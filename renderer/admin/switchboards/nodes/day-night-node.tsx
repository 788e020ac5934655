import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'
import {
  DAY_NIGHT_TOGGLE_CODES,
  dayNightSwitchesQuery,
  isOpen,
  PBX_WIDE_DAY_NIGHT_TOGGLE_CODE,
  useSetDayNightSwitch,
} from './day-night'
import { type NodeComponentProps, useFlowEditorContext, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import styles from './nodes.module.css'

const [FIRST_CODE = ''] = DAY_NIGHT_TOGGLE_CODES

/** Shows whether the switch is set to day or night, and changes it. */
export function DayNightNode({ node }: NodeComponentProps<'day_night'>) {
  const { t } = useTranslation()
  const { pbxId } = useFlowEditorContext()
  const change = useUpdateNodeSettings(node)
  const { toggleCode } = node.data
  const switches = useQuery(dayNightSwitchesQuery(pbxId))
  const setSwitch = useSetDayNightSwitch(pbxId)
  const isDay = switches.data && isOpen(switches.data, toggleCode)
  const isBasic = toggleCode !== null
  return (
    <NodeFrame
      node={node}
      status={
        isDay !== undefined && (
          <VantriButton
            className="nodrag"
            size="sm"
            variant={isDay ? ButtonVariant.Success_200 : ButtonVariant.Destructive_200}
            isLoading={setSwitch.isPending}
            onClick={() => setSwitch.mutate({ toggleCode, toOpen: !isDay })}
          >
            {t(`switchboard.nodes.dayNight.${isDay ? 'open' : 'closed'}`)}
          </VantriButton>
        )
      }
      outputLabels={{
        whenOpen: t('switchboard.nodes.dayNight.whenOpen'),
        whenClosed: t('switchboard.nodes.dayNight.whenClosed'),
      }}
    >
      <VantriButton
        variant={ButtonVariant.Default_200}
        size="sm"
        onClick={() => change({ toggleCode: isBasic ? null : FIRST_CODE })}
      >
        {t(`switchboard.nodes.dayNight.${isBasic ? 'basic' : 'advanced'}`)}
      </VantriButton>
      <p className={styles.muted}>
        {t('switchboard.nodes.dayNight.pressToToggle', {
          code: toggleCode ?? PBX_WIDE_DAY_NIGHT_TOGGLE_CODE,
        })}
      </p>
      {isBasic && (
        <FormField label={t('switchboard.nodes.dayNight.toggleCode')}>
          <Dropdown
            items={DAY_NIGHT_TOGGLE_CODES.map(code => ({ value: code, content: code }))}
            searchable={false}
            selectedValue={toggleCode}
            onSelect={code => change({ toggleCode: code })}
          />
        </FormField>
      )}
    </NodeFrame>
  )
}
