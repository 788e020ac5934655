import { CircleHelp } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import styles from './nodes.module.css'

const NOTIFICATION_URL_EXAMPLE =
  '/vantri_notification.php?callerid={CALLER_ID}&caller_number={CALLER_NUMBER}&number_dialed={NUMBER_DIALED}&call_uid={CALL_UID}&dialed_number_name={DIALED_NUMBER_NAME}&time_utc={TIME_UTC}'
const INTERACTIVE_URL_EXAMPLE =
  '/vantri_notifications/authkey/?callerid_name={CALLER_ID}&callerid_number={CALLER_NUMBER}&dialed_number={NUMBER_DIALED}&dial_number_name={DIAL_NUMBER_NAME}&call_uid={CALL_UID}&time={TIME_UTC}'

const VARIABLES = [
  ['CALLER_ID', 'callerIdDesc'],
  ['CALLER_NUMBER', 'callerNumberDesc'],
  ['NUMBER_DIALED', 'numberDialedDesc'],
  ['CALL_UID', 'callUidDesc'],
  ['DIALED_NUMBER_NAME', 'dialedNumberNameDesc'],
  ['TIME_UTC', 'timeUtcDesc'],
] as const

export function NodeVariablesHelp({
  label,
  title,
  children,
}: {
  label: string
  title: string
  children: ReactNode
}) {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <IconButton
        className="nodrag"
        actionIcon={CircleHelp}
        variant={IconButtonVariant.Default_100}
        size="xs"
        tooltipText={label}
        onClick={() => setIsOpen(true)}
      />
      <ModalDialog open={isOpen} onClose={() => setIsOpen(false)} title={title}>
        <div className={styles.help}>
          {children}
          <h4>{t('switchboard.nodes.common.tooltip.variablesHeading')}</h4>
          <dl>
            {VARIABLES.map(([name, description]) => (
              <div key={name}>
                <dt>
                  <code>{`{${name}}`}</code>
                </dt>
                <dd>{t(`switchboard.nodes.common.tooltip.${description}`)}</dd>
              </div>
            ))}
          </dl>
        </div>
      </ModalDialog>
    </>
  )
}

export function WebhookHelp() {
  const { t } = useTranslation()
  return (
    <NodeVariablesHelp
      label={t('switchboard.nodes.webhook.tooltipAria')}
      title={t('switchboard.nodes.webhook.tooltipTitle')}
    >
      <p>{t('switchboard.nodes.webhook.tooltip.intro')}</p>
      <h4>{t('switchboard.nodes.webhook.tooltip.exampleUsesHeading')}</h4>
      <ul>
        {([1, 2, 3, 4] as const).map(number => (
          <li key={number}>{t(`switchboard.nodes.webhook.tooltip.exampleUse${number}`)}</li>
        ))}
      </ul>
      <h4>{t('switchboard.nodes.webhook.tooltip.exampleUrlHeading')}</h4>
      <code>{NOTIFICATION_URL_EXAMPLE}</code>
      <p>{t('switchboard.nodes.webhook.tooltip.curlyBracketsNote')}</p>
    </NodeVariablesHelp>
  )
}

export function InteractiveWebhookHelp() {
  const { t } = useTranslation()
  return (
    <NodeVariablesHelp
      label={t('switchboard.nodes.interactiveWebhook.tooltipAria')}
      title={t('switchboard.nodes.webhook.tooltipTitle')}
    >
      <p>{t('switchboard.nodes.interactiveWebhook.tooltip.intro')}</p>
      <h4>{t('switchboard.nodes.interactiveWebhook.tooltip.howItWorksHeading')}</h4>
      <p>{t('switchboard.nodes.interactiveWebhook.tooltip.howItWorksBody')}</p>
      <h4>{t('switchboard.nodes.interactiveWebhook.tooltip.exampleCasesHeading')}</h4>
      <ul>
        {([1, 2, 3] as const).map(number => (
          <li key={number}>{t(`switchboard.nodes.interactiveWebhook.tooltip.exampleCase${number}`)}</li>
        ))}
      </ul>
      <h4>{t('switchboard.nodes.interactiveWebhook.tooltip.exampleRequestHeading')}</h4>
      <code>{INTERACTIVE_URL_EXAMPLE}</code>
      <p>{t('switchboard.nodes.interactiveWebhook.tooltip.responseNote')}</p>
      <h4>{t('switchboard.nodes.interactiveWebhook.tooltip.exampleResponseHeading')}</h4>
      <code>{t('switchboard.nodes.interactiveWebhook.tooltip.exampleResponseBody')}</code>
    </NodeVariablesHelp>
  )
}
