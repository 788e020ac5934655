import { useAtomValue } from 'jotai'
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { useUserSession } from '@/core/session/use-user-session'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { changeOwnAgentStatus } from '@/people/agent-queue/own-status'
import { getQueueStatusMenuItems, QUEUE_STATUS_MENU_SIZE } from '@/people/agent-queue/queue-status-menu'
import { ownAgentStatusAtom } from '@/telephony/agent-queue/agent-status'
import { useTimeInAgentStatus } from '@/telephony/agent-queue/use-call-queue'
import { useCustomStatuses } from '@/telephony/agent-queue/use-custom-statuses'
import { StatusDot } from '@/ui/badge/status-dot'
import { MenuPlacement } from '@/ui/menu/popup'
import { useMenu } from '@/ui/menu/use-menu'
import { useStateChangeAnnouncement } from './change-announcement'
import styles from './queue-status-button.module.css'
import { getQueueStatusDisplay } from './queue-status-label'

/** Shows and changes whether the user receives calls from queues. Hidden for users without a web phone. */
export function QueueStatusButton() {
  return useIsWebPhoneSetUp() && <StatusButton />
}

function StatusButton() {
  const { t } = useTranslation()
  const state = useAtomValue(ownAgentStatusAtom)
  const pbx = useUserSession(session => session.pbx)
  const customStatuses = useCustomStatuses(pbx)
  const { title, subtitle, dot, variant } = getQueueStatusDisplay(state, t)
  useStateChangeAnnouncement(state.current, title)
  const { isOpen, trigger, menu } = useMenu({
    items: () => getQueueStatusMenuItems(t, state.current, customStatuses),
    onSelect: status => void changeOwnAgentStatus(status),
    menuOptions: { ...QUEUE_STATUS_MENU_SIZE, maxHeight: '70vh', placement: MenuPlacement.BottomLeft },
  })
  const isNarrow = useIsNarrow()
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <>
      <button type="button" className={styles.button} data-variant={variant} {...trigger}>
        {dot && !isNarrow && <StatusDot variant={dot} />}
        <span className={styles.texts}>
          <span className={styles.title}>{title}</span>
          {(subtitle || state.since) && (
            <span className={styles.subtitle}>
              <span className={isNarrow ? 'visually-hidden' : undefined}>{subtitle}</span>
              {state.since && <TimeInStatus isAfterText={Boolean(subtitle) && !isNarrow} />}
            </span>
          )}
        </span>
        <Chevron size={16} className={styles.chevron} aria-hidden />
      </button>
      {menu}
    </>
  )
}

/** Hidden from screen readers, which would read it every second. */
function TimeInStatus({ isAfterText }: { isAfterText: boolean }) {
  const time = useTimeInAgentStatus()
  return (
    <span aria-hidden className={styles.time}>
      {isAfterText && ' - '}
      {time}
    </span>
  )
}
