import { useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { ReferCallTextButton, TransferTargetRow } from './target-row'
import { TransferHeader } from './transfer-header'
import styles from './transfer-list.module.css'

export interface TransferTarget {
  id: number
  number: string | number
  name: string
}

interface TransferListProps {
  extensions: readonly TransferTarget[]
  onTransfer: (target: string) => void
}

/** Transfers the call to a colleague or to a typed number. */
export function TransferList({ extensions, onTransfer }: TransferListProps) {
  const [text, setText] = useState('')
  const matches = useMemo(() => findExtensions(extensions, text), [extensions, text])
  const renderRow = useCallback(
    (_index: number, extension: TransferTarget) => (
      <TransferTargetButton {...extension} onTransfer={onTransfer} />
    ),
    [onTransfer],
  )
  return (
    <div className={styles.panel}>
      <TransferHeader transferTarget={text} onTransferTargetChange={setText} onTransfer={onTransfer} />
      <ScrollingList
        className={styles.list}
        itemData={matches}
        getItemKey={extension => extension.id}
        onBuildItemContent={renderRow}
        showLoaderFooter={false}
      />
    </div>
  )
}

interface TransferTargetButtonProps extends TransferTarget {
  onTransfer: (target: string) => void
}

function TransferTargetButton({ number, name, onTransfer }: TransferTargetButtonProps) {
  const { t } = useTranslation()
  return (
    <TransferTargetRow mark={<ExtensionBadge extension={number} size="lg" />} name={name}>
      <ReferCallTextButton
        text={t('transferTarget.buttonText')}
        ariaLabel={t('transferTarget.buttonAriaLabel', { replace: { name, number: String(number) } })}
        onClick={() => onTransfer(String(number))}
      />
    </TransferTargetRow>
  )
}

function findExtensions(extensions: readonly TransferTarget[], text: string): TransferTarget[] {
  return extensions
    .filter(({ number }) => String(number).includes(text))
    .toSorted((one, other) => (String(one.number) < String(other.number) ? -1 : 1))
}
