/*
 * Collects the number to call and settles which phone places the call. The contact search and the
 * dialpad edit the same `text`, from which the number, the mode and the permission to call are
 * derived on each render. Submitting the form and pressing "#" both end in `call`, which hands
 * number and mode to the parent. Emergency numbers follow rules of their own throughout.
 */
import { type RefObject, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { isEmergencyNumber } from '@/core/formats/phone-numbers'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { ClickToCallMode, useAppSetting } from '@/core/settings/stored-settings'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { ContactSearchInput } from '@/people/contact-search/contact-search-input'
import { callListAtom } from '@/telephony/calls/call-list'
import { isAtMaxCallLimit } from '@/telephony/calls/call-rules'
import { useCurrentCall } from '@/telephony/calls/use-calls'
import { TextButtonVariant } from '@/ui/button/text-button'
import { MenuPlacement } from '@/ui/menu/popup'
import { getFormattedInput, getTypedNumber } from '@/ui/search/search-value'
import { DropdownSelectButton } from '@/ui/select/dropdown-select-button'
import { CallButton, CallButtonVariant } from '../dialpad/call-button'
import { Dialpad } from '../dialpad/dialpad'
import styles from './new-call.module.css'

/** Minimum length of the typed text for calls from the desk phone, which can't call extensions. */
const MIN_DESK_PHONE_LENGTH = 7

interface NewCallTargetFormProps {
  initialNumber: string
  hasLabel: boolean
  preferredMode: ClickToCallMode | undefined
  inputRef: RefObject<HTMLInputElement | null>
  onCall: (number: string, mode: ClickToCallMode) => void
}

/** Selects whom to call, by number or by name, and from which phone. */
export function NewCallTargetForm({
  initialNumber,
  hasLabel,
  preferredMode,
  inputRef,
  onCall,
}: NewCallTargetFormProps) {
  const { t } = useTranslation()
  // The initial number is read on mount only. A later change of the prop doesn't overwrite what
  // the user has typed.
  const [text, setText] = useState(initialNumber)
  const [selectedMode, setSelectedMode] = useState(preferredMode)
  // A call from the desk phone would not put the current one on hold, and its caller would hear the user.
  const isOnWebPhone = useCurrentCall() !== undefined
  // Setting state while rendering makes React render again at once, and the check for an empty
  // mode prevents a loop. A preferred or chosen mode is left alone, and the web phone stays
  // selected after the current call ends.
  if (isOnWebPhone && !selectedMode) setSelectedMode(ClickToCallMode.WEBPHONE)
  const defaultMode = useAppSetting(settings => settings.clickToCall.clickToCallMode)
  const canUseWebPhone = useIsWebPhoneSetUp()
  const isAtCallLimit = useAtomSlice(callListAtom, isAtMaxCallLimit)

  const number = getTypedNumber(text)
  const isEmergency = isEmergencyNumber(number)
  // An emergency number overrides the user's choice without erasing it, so the chosen mode returns
  // once the number is changed.
  const wantedMode = isEmergency ? ClickToCallMode.WEBPHONE : (selectedMode ?? defaultMode)
  // Without a web phone everything falls back to the desk phone, even if the setting or the user's
  // choice says otherwise.
  const mode = canUseWebPhone ? wantedMode : ClickToCallMode.CLICK_TO_CALL
  // Each mode has its own limit. The web phone accepts a short extension such as "102" while there
  // is room for another call. The desk phone rejects it, because 3 characters are fewer than 7,
  // but ignores the call limit.
  const isReachable =
    mode === ClickToCallMode.WEBPHONE ? !isAtCallLimit : text.length >= MIN_DESK_PHONE_LENGTH
  // An emergency call skips the call limit and the minimum length and needs nothing but a web
  // phone. Other calls need a number and a free way to place them.
  const canCall = isEmergency ? canUseWebPhone : number !== '' && isReachable
  const call = () => {
    // The disabled button doesn't cover the "#" key, which calls this function directly, so the
    // condition is checked here too.
    if (canCall) onCall(number, mode)
  }
  // The menu marks the entry that matches the effective `mode`, not the stored choice. For an
  // emergency number it therefore shows the web phone even if the desk phone was chosen.
  const modes = [
    { value: ClickToCallMode.CLICK_TO_CALL, content: t('newCallModal.sendToDeskPhone') },
    { value: ClickToCallMode.WEBPHONE, content: t('newCallModal.sendToWebPhone') },
  ]
  return (
    <form
      className={styles.form}
      onSubmit={event => {
        // Keeps the browser from submitting the form itself, which would reload the page.
        event.preventDefault()
        call()
      }}
    >
      <ContactSearchInput
        label={hasLabel && t('newCallModal.to')}
        value={text}
        onValueChange={setText}
        inputRef={inputRef}
      />
      <Dialpad
        size="sm"
        className={styles.dialpad}
        onButtonClick={key => (key === '#' ? call() : setText(getFormattedInput(text + key).formatted))}
        centerButton={<CallButton type="submit" variant={CallButtonVariant.Start} disabled={!canCall} />}
      />
      {isEmergency && !canUseWebPhone && <DialDirectlyHint number={number} />}
      {canUseWebPhone && (
        <DropdownSelectButton
          variant={TextButtonVariant.Gray_1300}
          menuOptions={{ width: '20rem', placement: MenuPlacement.BottomCenter }}
          items={modes}
          selectedIndex={modes.findIndex(({ value }) => value === mode)}
          onSelect={setSelectedMode}
        />
      )}
    </form>
  )
}

/** Explains why the app can't call an emergency number: the service accepts no short numbers for desk phones. */
function DialDirectlyHint({ number }: { number: string }) {
  const { t } = useTranslation()
  const text = t('newCallModal.dialDirectly', { number })
  // Announced when the hint appears and again when the number in it changes.
  useEffect(() => announce(text, 'assertive'), [text])
  return <p>{text}</p>
}
