import { EllipsisVertical, Link, Maximize2, PanelRightClose, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import { downloadFromUrl } from '@/core/page/save-file'
import type { CallRecord } from '@/core/service/calls'
import { buildShareUrl } from '@/core/session/share-url'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { useCopyLink } from '@/ui/copy/use-copy-link'
import { formatDateTimeParts } from '@/ui/list/date-time-cell'
import { DetailHeader } from '@/ui/list/detail-header'
import { DetailTitle } from '@/ui/list/detail-title'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { getCallDirectionText } from '../calls/call-labels'
import styles from './details-header.module.css'

const BUTTON_PROPS = { size: 'sm', variant: IconButtonVariant.Default_100 } as const

interface DetailsHeaderProps extends CallActionsProps {
  isModal: boolean
  onClose: () => void
  onExpand: () => void
}

export function CallDetailsHeader({ isModal, onClose, onExpand, ...actionProps }: DetailsHeaderProps) {
  const { t } = useTranslation()
  const { call } = actionProps
  const start = call && formatDateTimeParts(call.started_at)
  return (
    <DetailHeader
      actions={
        <>
          {!isModal && (
            <IconButton
              {...BUTTON_PROPS}
              actionIcon={Maximize2}
              tooltipText={t('callDetails.header.expand')}
              onClick={onExpand}
            />
          )}
          <CallActions {...actionProps} />
          {isModal && (
            <IconButton
              {...BUTTON_PROPS}
              actionIcon={X}
              tooltipText={t('callDetails.header.closePanel')}
              onClick={onClose}
              data-no-autofocus
            />
          )}
        </>
      }
    >
      {!isModal && (
        <IconButton
          {...BUTTON_PROPS}
          className={styles.close}
          actionIcon={PanelRightClose}
          tooltipText={t('callDetails.header.closePanel')}
          onClick={onClose}
        />
      )}
      <DetailTitle title={t('callDetails.title')}>
        {call && start && (
          <>
            {getCallDirectionText(call.direction)} {t('callDetails.callOn')} {start.date} {start.time}
          </>
        )}
      </DetailTitle>
    </DetailHeader>
  )
}

interface CallActionsProps {
  call: CallRecord | undefined
  /** Returns the current position in the recording, in milliseconds. */
  getPosition: () => number
  /** Fetches a URL of the recording that hasn't expired. */
  fetchRecordingUrl: () => Promise<string | null | undefined>
}

function CallActions({ call, getPosition, fetchRecordingUrl }: CallActionsProps) {
  const { t } = useTranslation()
  const copyLink = useCopyLink()
  if (!call) return null
  const path = `${AppRoute.CALLS}/${call.id}`
  const copy = () => void copyLink(buildShareUrl(path))
  if (!call.recording_url) {
    return (
      <IconButton
        {...BUTTON_PROPS}
        actionIcon={Link}
        tooltipText={t('callDetails.header.copyLinkToCall')}
        onClick={copy}
      />
    )
  }
  const copyAtPosition = () =>
    void copyLink(buildShareUrl(path, { t: Math.round(getPosition()) || undefined }))
  const save = async () => {
    const url = await fetchRecordingUrl()
    if (url) await downloadFromUrl(url, `${call.id}.mp3`)
    else showErrorToast({ message: t('common.genericError') })
  }
  return (
    <IconMenuButton
      {...BUTTON_PROPS}
      icon={EllipsisVertical}
      tooltipText={t('callDetails.header.moreActions')}
      menuOptions={{ minWidth: '20rem' }}
      items={[
        { value: 'link', content: t('callDetails.header.copyLinkToCall'), onSelect: copy },
        {
          value: 'position',
          content: t('callDetails.header.copyLinkToCallAtTimestamp'),
          onSelect: copyAtPosition,
        },
        { value: 'save', content: t('callDetails.header.downloadAudio'), onSelect: () => void save() },
      ]}
    />
  )
}
