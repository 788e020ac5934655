import { useQuery } from '@tanstack/react-query'
import { Pencil, Plus, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Pbx } from '@/core/service/pbxes'
import { customStatusesQuery } from '@/telephony/agent-queue/agents-queries'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { TextButton } from '@/ui/button/text-button'
import { BorderedSettingsList } from '@/ui/card/settings-layout'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { QueryContent } from '@/ui/placeholder/query-content'
import { useDeleteCustomStatus } from './custom-status-changes'
import { CustomStatusModal } from './custom-status-modal'
import styles from './custom-statuses-section.module.css'

interface DialogState {
  /** Counts the openings of the dialog, so that each one starts with a new form. */
  opening: number
  isOpen: boolean
  status: AgentStatus | undefined
}

const CLOSED_DIALOG: DialogState = { opening: 0, isOpen: false, status: undefined }

/** Lists the custom statuses that the agents of this PBX can select. */
export function CustomStatusesSection({ pbx }: { pbx: Pbx }) {
  const { t } = useTranslation()
  const list = useQuery(customStatusesQuery(pbx))
  const [dialog, setDialog] = useState(CLOSED_DIALOG)
  const openDialog = (status?: AgentStatus) =>
    setDialog(({ opening }) => ({ opening: opening + 1, isOpen: true, status }))
  const deletion = useDeleteCustomStatus(pbx)
  const newButton = useRef<HTMLButtonElement>(null)
  const confirmAndDelete = (status: AgentStatus, row: Element | null) => {
    // The neighbor is determined now, since the row may be removed before the confirmation has closed.
    const neighbor = (row?.nextElementSibling ?? row?.previousElementSibling)?.querySelector('button')
    openConfirmationDialog({
      getTexts: t => ({
        title: t('callCenterSettings.confirmationModal.title'),
        message: (
          <>
            {t('callCenterSettings.confirmationModal.text1')}
            <strong>{status.name}</strong>
            {t('callCenterSettings.confirmationModal.text2')}
          </>
        ),
        confirmText: t('callCenterSettings.confirmationModal.confirmText'),
        cancelText: t('callCenterSettings.confirmationModal.cancelText'),
      }),
      isDestructive: true,
      getFocusTargetAfterConfirm: () => (neighbor?.isConnected ? neighbor : newButton.current),
      onConfirm: () => deletion.mutate(status.id),
    })
  }
  return (
    <section id="custom-statuses" className={styles.section}>
      <h3 className={styles.title}>{t('callCenterSettings.customStatuses')}</h3>
      <p>{t('callCenterSettings.customStatusesDescription')}</p>
      <QueryContent query={list}>
        {statuses =>
          statuses.length > 0 && (
            <BorderedSettingsList>
              {statuses.map(status => (
                <li key={status.id}>
                  <StatusRow
                    status={status}
                    onEdit={() => openDialog(status)}
                    onDelete={button => confirmAndDelete(status, button.closest('li'))}
                  />
                </li>
              ))}
            </BorderedSettingsList>
          )
        }
      </QueryContent>
      <TextButton ref={newButton} leftIcon={Plus} onLinkClick={() => openDialog()}>
        {t('callCenterSettings.newStatus')}
      </TextButton>
      <CustomStatusModal
        key={dialog.opening}
        pbx={pbx}
        open={dialog.isOpen}
        status={dialog.status}
        onClose={() => setDialog(current => ({ ...current, isOpen: false }))}
      />
    </section>
  )
}

interface StatusRowProps {
  status: AgentStatus
  onEdit: () => void
  onDelete: (button: Element) => void
}

function StatusRow({ status: { name, description, availability }, onEdit, onDelete }: StatusRowProps) {
  const { t } = useTranslation()
  const isAway = availability === 'Away'
  return (
    <>
      <StatusDot variant={isAway ? StatusDotColor.Orange : StatusDotColor.Green} />
      <span className="visually-hidden">
        {t(isAway ? 'customStatusModal.away' : 'customStatusModal.online')}
      </span>
      <span className={styles.texts}>
        <span className={styles.name}>{name}</span>
        <span className={styles.description}>{description}</span>
      </span>
      <IconButton
        size="sm"
        variant={IconButtonVariant.Default_100}
        actionIcon={Pencil}
        tooltipText={t('callCenterSettings.editStatus')}
        ariaLabel={`${t('callCenterSettings.editStatus')}: ${name}`}
        onClick={onEdit}
      />
      <IconButton
        size="sm"
        variant={IconButtonVariant.Destructive_000}
        actionIcon={Trash2}
        tooltipText={t('callCenterSettings.deleteStatus')}
        ariaLabel={`${t('callCenterSettings.deleteStatus')}: ${name}`}
        onClick={event => onDelete(event.currentTarget)}
      />
    </>
  )
}
