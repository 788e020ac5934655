import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { getShellBridge } from '@/core/platform/platform'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { CopyButton } from '@/ui/copy/copy-button'
import { useHealthByConnection } from '../use-health'
import styles from './advanced-view.module.css'
import { ConnectionEventList } from './connection-event-list'
import { toDiagnosticsText, useDiagnostics } from './diagnostics'
import { CurrentCallDuration, HeartbeatAge, ReconnectAttempts } from './live-diagnostics'
import { OwnExtensionList } from './own-extension-list'
import { DiagnosticsRow as Row, DiagnosticsSection as Section } from './section'

const MISSING_VALUE = '—'

const REGISTRATION = {
  Initial: 'statusPanel.regNotStarted',
  Registered: 'statusPanel.regRegistered',
  Unregistered: 'statusPanel.regUnregistered',
  Terminated: 'statusPanel.regTerminated',
} as const

const TRANSPORT = {
  INITIAL: 'statusPanel.transportNotStarted',
  CONNECTED: 'statusPanel.transportConnected',
  DISCONNECTED: 'statusPanel.transportDisconnected',
} as const

/** Shows all diagnostics for the support team. The user can copy them. */
export function AdvancedStatusView() {
  const { t } = useTranslation()
  const snapshot = useDiagnostics(useReleaseChannel())
  const { internet, phoneService, messaging } = useHealthByConnection()
  const { network, sip, websocket, audio, call, telephony, session, environment, events } = snapshot
  const formatOnOff = (isOn: boolean) => t(isOn ? 'statusPanel.on' : 'statusPanel.off')
  const formatDevice = (count: number, selected: string | null) =>
    count === 0 ? t('statusPanel.deviceNone') : (selected ?? t('statusPanel.deviceDefault'))
  return (
    <>
      <div className={styles.toolbar}>
        <CopyButton
          size="sm"
          variant={ButtonVariant.Default_200}
          iconSize={16}
          text={t('statusPanel.copyDiagnostics')}
          copiedText={t('statusPanel.copied')}
          value={() => toDiagnosticsText(snapshot)}
          onCopied={() => showSuccessToast({ message: t('global.toast.copySuccess') })}
          onCopyError={() => showErrorToast({ message: t('global.toast.copyError') })}
        />
      </div>
      <div className={styles.sections}>
        <Section title={t('statusPanel.sectionSip')} level={phoneService.level}>
          <Row label={t('statusPanel.labelRegistration')}>{t(REGISTRATION[sip.registrationState])}</Row>
          <Row label={t('statusPanel.labelTransport')}>{t(TRANSPORT[sip.transportState])}</Row>
          {sip.registrationError && (
            <Row label={t('statusPanel.labelLastError')}>{sip.registrationError}</Row>
          )}
        </Section>
        <Section title={t('statusPanel.sectionMessaging')} level={messaging.level}>
          <Row label={t('statusPanel.labelWebSocket')}>{websocket.connectionStatus}</Row>
          <Row label={t('statusPanel.labelLastHeartbeat')}>
            <HeartbeatAge />
          </Row>
          <Row label={t('statusPanel.labelReconnectAttempts')}>
            <ReconnectAttempts />
          </Row>
        </Section>
        <Section title={t('statusPanel.sectionNetwork')} level={internet.level}>
          <Row label={t('statusPanel.labelBrowser')}>
            {t(network.online ? 'statusPanel.online' : 'statusPanel.offline')}
          </Row>
        </Section>
        <Section title={t('statusPanel.sectionTelephony')}>
          <Row label={t('statusPanel.labelPbx')}>{telephony.pbxName ?? MISSING_VALUE}</Row>
          <Row label={t('statusPanel.labelPbxId')}>{telephony.pbxId ?? MISSING_VALUE}</Row>
          <Row label={t('statusPanel.labelPbxUuid')}>{telephony.pbxUuid ?? MISSING_VALUE}</Row>
          <Row label={t('statusPanel.labelDoNotDisturb')}>{formatOnOff(telephony.doNotDisturb)}</Row>
          <Row label={t('statusPanel.labelRespondBusy')}>
            {formatOnOff(telephony.respondBusyToSecondCall)}
          </Row>
          <OwnExtensionList />
        </Section>
        <Section title={t('statusPanel.sectionAudio')}>
          <Row label={t('statusPanel.labelMicPermission')}>{audio.micPermission}</Row>
          <Row label={t('statusPanel.labelMicInput')}>
            {formatDevice(audio.inputCount, audio.selectedInput)}
          </Row>
          <Row label={t('statusPanel.labelSpeaker')}>
            {formatDevice(audio.outputCount, audio.selectedOutput)}
          </Row>
        </Section>
        <Section title={t('statusPanel.sectionCall')}>
          {call.active ? (
            <>
              <Row label={t('statusPanel.labelCallStatus')}>{call.active.status}</Row>
              <Row label={t('statusPanel.labelCallDirection')}>{call.active.direction}</Row>
              <Row label={t('statusPanel.labelCallSource')}>{call.active.source}</Row>
              <Row label={t('statusPanel.labelCallHold')}>{formatOnOff(call.active.isOnHold)}</Row>
              <Row label={t('statusPanel.labelCallMuted')}>{formatOnOff(call.active.isMuted)}</Row>
              <Row label={t('statusPanel.labelCallDuration')}>
                <CurrentCallDuration />
              </Row>
            </>
          ) : (
            <p>{t('statusPanel.callNone')}</p>
          )}
        </Section>
        <Section title={t('statusPanel.sectionSession')}>
          <Row label={t('statusPanel.labelSignedIn')}>
            {session.hasToken ? t('statusPanel.on') : t('statusPanel.tokenNone')}
          </Row>
          {session.tokenExpiresAt !== null && (
            <Row label={t('statusPanel.labelTokenExpiry')}>
              {`${new Date(session.tokenExpiresAt).toISOString()} · `}
              {t(session.tokenExpired ? 'statusPanel.tokenExpired' : 'statusPanel.tokenValid')}
            </Row>
          )}
        </Section>
        <Section title={t('statusPanel.sectionEnvironment')}>
          <Row label={t('statusPanel.labelAppVersion')}>{environment.appVersion}</Row>
          {environment.latestVersion && (
            <Row label={t('statusPanel.labelLatestVersion')}>
              {`${environment.latestVersion} · `}
              {t(environment.isClientOutOfDate ? 'statusPanel.labelOutOfDate' : 'statusPanel.labelUpToDate')}
            </Row>
          )}
          <Row label={t('statusPanel.labelChannel')}>{environment.channel ?? MISSING_VALUE}</Row>
          <Row label={t('statusPanel.labelPlatform')}>{environment.platform}</Row>
          <Row label={t('statusPanel.labelBuild')}>{environment.buildEnvironment}</Row>
          <Row label={t('statusPanel.labelNotifications')}>{environment.notificationPermission}</Row>
          <Row label={t('statusPanel.labelLocalStorage')}>
            {t(
              environment.localStorageWritable ? 'statusPanel.storageWritable' : 'statusPanel.storageBlocked',
            )}
          </Row>
          <Row label={t('statusPanel.labelCaptured')}>{environment.capturedAt}</Row>
          <Row label={t('statusPanel.labelUserAgent')}>{environment.userAgent}</Row>
        </Section>
        <Section title={t('statusPanel.sectionEvents')}>
          <ConnectionEventList events={events} />
        </Section>
      </div>
    </>
  )
}

/** Returns the release channel. It is null in browsers, and until the shell has responded. */
function useReleaseChannel(): string | null {
  const [channel, setChannel] = useState<string | null>(null)
  useEffect(() => {
    let isShown = true
    getShellBridge()
      ?.channels.getCurrentChannel()
      .then(
        current => isShown && setChannel(current),
        () => {},
      )
    return () => {
      isShown = false
    }
  }, [])
  return channel
}
