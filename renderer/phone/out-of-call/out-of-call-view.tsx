import { useEffect, useEffectEvent, useRef } from 'react'
import { toDialableNumber } from '@/core/formats/phone-numbers'
import { useKeyPress } from '@/core/page/key-press'
import { useAppSetting } from '@/core/settings/stored-settings'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { CallButton, CallButtonVariant } from '../dialpad/call-button'
import { Dialpad } from '../dialpad/dialpad'
import {
  hasModifierKey,
  isEditableElement,
  isFocusOnPageBody,
  isInsideInteractiveWidget,
  isKeypadCharacter,
  isPreventedElsewhere,
} from '../dialpad/keypad-rules'
import { CallerIdSelector } from './caller-id-selector'
import { DeleteDigitButton } from './delete-digit-button'
import styles from './out-of-call-view.module.css'
import { PhoneNumberInput } from './phone-number-input'
import type { useDialState } from './use-dial-state'
import { useStartCall } from './use-start-call'

const SHORTEST_NUMBER = 2

/** The phone while nobody is on the line: type a number and call it. */
export function OutOfCallView({ dialState }: { dialState: ReturnType<typeof useDialState> }) {
  const { phoneNumber, numberToCall, isFocusWanted } = dialState
  const view = useRef<HTMLDivElement>(null)
  const input = useRef<HTMLInputElement>(null)
  const startCall = useStartCall()
  const canCall = toDialableNumber(phoneNumber).length >= SHORTEST_NUMBER
  const call = () => {
    if (!canCall) return
    dialState.markAsCalled()
    startCall(phoneNumber)
  }

  const callLinkedNumber = useEffectEvent(() => {
    dialState.markAsCalled()
    void phoneActions.startCall(numberToCall)
  })
  useEffect(() => {
    if (numberToCall) callLinkedNumber()
  }, [numberToCall])

  const takeFocus = useEffectEvent(() => {
    if (isFocusOnPageBody(view.current)) input.current?.focus()
    dialState.forgetFocus()
  })
  useEffect(() => {
    if (isFocusWanted) takeFocus()
  }, [isFocusWanted])

  // Whoever begins to type a number goes on in the field.
  useKeyPress({
    filter: event =>
      isKeypadCharacter(event.key) &&
      !hasModifierKey(event) &&
      !isPreventedElsewhere(event) &&
      !isInsideInteractiveWidget(document.activeElement),
    onPress: () => {
      const { activeElement } = document
      const isInView = view.current?.contains(activeElement) && !isEditableElement(activeElement)
      if (isInView || isFocusOnPageBody(view.current)) input.current?.focus()
    },
  })
  return (
    <div ref={view} className={styles.view}>
      {useAppSetting(settings => settings.webPhone.enableCallerIdSelection) && <CallerIdSelector />}
      <PhoneNumberInput
        phoneNumber={phoneNumber}
        onPhoneNumberChange={dialState.type}
        onStartCall={call}
        inputRef={input}
      />
      <Dialpad
        className={styles.dialpad}
        onButtonClick={key => (key === '#' ? call() : dialState.pressKey(key))}
        centerButton={<CallButton variant={CallButtonVariant.Start} disabled={!canCall} onClick={call} />}
        rightButton={phoneNumber && <DeleteDigitButton onDelete={dialState.deleteDigit} />}
      />
    </div>
  )
}
