import { Fragment, useEffect, useMemo, useRef, useState } from 'react'
import type { TranscriptTurn } from '@/core/service/call-transcripts'
import { ARROW_KEYS, moveFocusByArrowKey } from '@/ui/button/arrow-keys'
import { type Playback, usePlaybackSlice } from './playback'
import { SilenceMarker } from './silence-marker'
import styles from './transcript-view.module.css'
import { TranscriptTurnView } from './turn'
import { findHighlightedTurns, findSilences, findTurnsAtPosition } from './turns'

/** The list scrolls smoothly over at most this many turns, and jumps over more. */
const SMOOTH_TURNS = 2

interface TranscriptViewProps {
  turns: readonly TranscriptTurn[]
  playback: Playback
}

/**
 * Shows a transcript that follows the player. Each turn has a button that starts the player there. The Tab key
 * reaches only the button of the spoken turn, and the arrow keys move between the buttons.
 */
export function TranscriptView({ turns, playback }: TranscriptViewProps) {
  const silences = useMemo(() => findSilences(turns), [turns])
  const spoken = readPlaces(
    usePlaybackSlice(playback, ({ position }) => findHighlightedTurns(turns, position).join()),
  )
  const heard = readPlaces(
    usePlaybackSlice(playback, ({ position, isPlaying }) =>
      isPlaying ? findTurnsAtPosition(turns, position).join() : '',
    ),
  )
  const spokenPlace = spoken.at(-1) ?? 0
  const list = useFollowedList(spokenPlace)
  const [focusedPlace, setFocusedPlace] = useState<number>()
  const tabStop = focusedPlace ?? spokenPlace
  return (
    <ol
      ref={list}
      className={styles.turns}
      onKeyDown={event => moveFocusByArrowKey(event, ARROW_KEYS.vertical)}
      onBlur={() => setFocusedPlace(undefined)}
    >
      {turns.map((turn, place) => {
        const isSpoken = spoken.includes(place)
        const silence = silences[place]
        return (
          <Fragment key={turn.BeginOffsetMillis + turn.ParticipantRole}>
            <TranscriptTurnView
              {...{ turn, place, isSpoken, playback }}
              isHeard={heard.includes(place)}
              isTabStop={place === tabStop}
              onFocus={setFocusedPlace}
            />
            {silence && <SilenceMarker silence={silence} playback={playback} />}
          </Fragment>
        )
      })}
    </ol>
  )
}

/** Parses the indexes of turns. They are selected as a text, because a new array would cause a render each time. */
function readPlaces(text: string): number[] {
  return text ? text.split(',').map(Number) : []
}

/** Scrolls the spoken turn to the middle of the scrollable parent. */
function useFollowedList(place: number) {
  const list = useRef<HTMLOListElement>(null)
  const lastPlace = useRef(-1)
  useEffect(() => {
    const turn = list.current?.querySelectorAll('[data-turn]')[place]
    const scroller = findScroller(list.current)
    const isNear = Math.abs(place - lastPlace.current) <= SMOOTH_TURNS
    const isBeginning = place === 0 && lastPlace.current < 0
    lastPlace.current = place
    // When a call opens, the content above the transcript must stay visible.
    if (!turn || !scroller || isBeginning) return
    const [inner, outer] = [turn.getBoundingClientRect(), scroller.getBoundingClientRect()]
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
    scroller.scrollBy({
      top: inner.top + inner.height / 2 - (outer.top + outer.height / 2),
      behavior: isNear && !isCalm ? 'smooth' : 'instant',
    })
  }, [place])
  return list
}

/** Finds the element to scroll. `scrollIntoView` would scroll the page as well. */
function findScroller(element: Element | null): Element | null {
  const parent = element?.parentElement
  if (!parent || /auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent ?? null
  return findScroller(parent)
}
