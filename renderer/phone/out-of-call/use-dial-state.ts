// What the user has typed on the phone page. It outlasts the calls that come in meanwhile, not the page.
import { useEffect, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { sanitizePhoneNumber } from '@/core/formats/phone-numbers'
import { useCallMoments } from '@/telephony/calls/use-calls'

export function useDialState() {
  const [phoneNumber, setPhoneNumber] = useState('')
  const [numberToCall, setNumberToCall] = useState('')
  /** It leaves the field with the last call, unless another one stands there by then. */
  const [calledNumber, setCalledNumber] = useState('')
  const [isFocusWanted, setIsFocusWanted] = useState(false)
  useCallMoments({
    onFinalCallEnd: () => {
      if (phoneNumber === calledNumber) setPhoneNumber('')
      setCalledNumber('')
      setIsFocusWanted(true)
    },
  })

  const { pathname, search } = useLocation()
  const navigate = useNavigate()
  // A number that somebody has followed a link to. The address forgets it, so that a reload calls nobody.
  useEffect(() => {
    const query = new URLSearchParams(search)
    const number = query.get('number')
    if (!number) return
    navigate(pathname, { replace: true })
    if (number === phoneNumber) return
    setPhoneNumber(number)
    // Also when another number waits to be called: the last link counts, and its number is the one in the field.
    setNumberToCall(query.get('autoDial') ? number : '')
  }, [search, pathname, phoneNumber, navigate])

  return {
    phoneNumber,
    type: (text: string) => setPhoneNumber(sanitizePhoneNumber(text)),
    pressKey: (key: string) => setPhoneNumber(number => sanitizePhoneNumber(number + key)),
    deleteDigit: () => setPhoneNumber(number => sanitizePhoneNumber(number).slice(0, -1)),
    /** To be called as soon as the phone is ready; the empty text when there is none. */
    numberToCall,
    markAsCalled: () => {
      setNumberToCall('')
      setCalledNumber(phoneNumber)
    },
    /** After a call, for whoever goes on by keyboard. */
    isFocusWanted,
    forgetFocus: () => setIsFocusWanted(false),
  }
}
