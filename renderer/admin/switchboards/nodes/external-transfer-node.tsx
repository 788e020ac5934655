import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { deployment } from '@/core/platform/deployment'
import { getApiEnvironment } from '@/core/platform/environment'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import { SearchableCombobox } from '@/ui/select/searchable-combobox'
import { getPhoneDigitLimits, isPhoneLengthValid, toTransferNumber } from '../flow/invalid-settings'
import { NODE_TIMEOUT_LIMITS } from '../flow/stored-values'
import { type NodeComponentProps, useFlowEditorContext, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { NodeSelectField } from './pickers'
import { NodeNumberField, NodeTextField } from './typed-fields'

export function ExternalTransferNode({ node }: NodeComponentProps<'external_transfer'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const data = node.data
  const [hasLengthError, setHasLengthError] = useState(false)
  const limits = getPhoneDigitLimits(getApiEnvironment())
  const isValidLength = (text: string) => isPhoneLengthValid(text, limits)
  const lengthError =
    limits.min === limits.max
      ? t('switchboard.nodes.externalTransfer.phoneNumberExactDigitError', { count: limits.min })
      : t('switchboard.nodes.externalTransfer.phoneNumberDigitRangeError', { ...limits })
  return (
    <NodeFrame
      node={node}
      hasDefaultOutput
      minimized={{ isOn: data.minimized, onChange: isOn => change({ minimized: isOn }) }}
    >
      <NodeTextField
        label={t('switchboard.nodes.externalTransfer.number')}
        placeholder={t('switchboard.nodes.externalTransfer.enterPhoneNumber')}
        required
        inputMode="tel"
        value={data.phoneNumber}
        error={hasLengthError ? lengthError : data.validationErrors?.phoneNumber}
        onType={text => {
          if (isValidLength(text)) {
            setHasLengthError(false)
            change({ phoneNumber: toTransferNumber(text) })
          } else if (data.validationErrors?.phoneNumber) change({})
        }}
        onCommit={text => {
          setHasLengthError(text.trim() !== '' && !isValidLength(text))
          change({ phoneNumber: (isValidLength(text) ? toTransferNumber(text) : text) || null })
        }}
      />
      {!data.minimized && (
        <>
          <FormField label={t('switchboard.nodes.externalTransfer.transferCompany')}>
            <SearchableCombobox
              options={getCompanyOptions(data.transferCompany)}
              value={data.transferCompany ?? ''}
              placeholder={t('switchboard.nodes.externalTransfer.searchTransferCompany')}
              emptyMessage={t('switchboard.nodes.externalTransfer.noTransferCompanyMatches')}
              noneOptionLabel={t('switchboard.nodes.externalTransfer.noCompany')}
              maxH={240}
              onChange={company => change({ transferCompany: company || null })}
            />
          </FormField>
          <NodeNumberField
            label={t('switchboard.nodes.transfer.timeout')}
            value={data.timeout}
            limits={NODE_TIMEOUT_LIMITS.external_transfer}
            isNeverEmpty
            onCommit={timeout => change({ timeout })}
          />
          {data.sipServer?.trim() && (
            <NodeTextField
              label={t('switchboard.nodes.externalTransfer.sipServer')}
              value={data.sipServer}
              disabled
              onCommit={() => {}}
            />
          )}
          <Checkbox
            checked={data.passThroughCallerId}
            onCheckedChange={isPassed => change({ passThroughCallerId: isPassed })}
          >
            {t('switchboard.nodes.externalTransfer.passThroughCallerId')}
          </Checkbox>
          {!data.passThroughCallerId && (
            <CallerIdPicker
              value={data.phoneNumberId}
              onSelect={phoneNumberId => change({ phoneNumberId })}
            />
          )}
          <Checkbox
            checked={data.requireOneToConnect}
            onCheckedChange={isRequired => change({ requireOneToConnect: isRequired })}
          >
            {t('switchboard.nodes.externalTransfer.requireOneToConnect')}
          </Checkbox>
        </>
      )}
    </NodeFrame>
  )
}

/** Returns the configured companies, and the stored one even if it is no longer configured. */
function getCompanyOptions(storedCompany: string | null) {
  const names = deployment.transferCompanies.split(',').map(name => name.trim())
  return [...new Set([...names, ...(storedCompany ? [storedCompany] : [])])]
    .sort((one, other) => one.localeCompare(other))
    .map(name => ({ id: name, label: name }))
}

function CallerIdPicker({
  value,
  onSelect,
}: {
  value: string | null
  onSelect: (id: string | null) => void
}) {
  const { t } = useTranslation()
  const numbers = useQuery(allPhoneNumbersQuery(useFlowEditorContext().pbxId))
  return (
    <NodeSelectField
      label={t('switchboard.nodes.externalTransfer.orUseThisCallerId')}
      placeholder={t('switchboard.nodes.externalTransfer.selectCallerId')}
      emptyMessage={t('switchboard.nodes.externalTransfer.noPhoneNumbersAvailable')}
      value={value}
      options={{
        ...numbers,
        data: numbers.data?.map(({ id, name, number }) => ({
          id: String(id),
          label: `${name || `Phone ${number}`} - ${formatNumber(number)}`,
        })),
      }}
      onSelect={onSelect}
    />
  )
}

function formatNumber(number: string): string {
  const [, area, exchange, line] = number.match(/^\+?1?(\d{3})(\d{3})(\d{4})$/) ?? []
  return area ? `(${area}) ${exchange}-${line}` : number
}
