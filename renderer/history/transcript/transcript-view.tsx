import { Fragment, useEffect, useMemo, useRef, useState } from 'react'
import type { TranscriptTurn } from '@/core/service/call-transcripts'
import { ARROW_KEY_STEPS, moveFocusByArrowKey } from '@/ui/button/arrow-keys'
import { type Playback, usePlaybackSlice } from './playback'
import { SilenceMarker } from './silence-marker'
import styles from './transcript-view.module.css'
import { TranscriptTurnView } from './turn'
import {
  findHighlightedTurnIndexesAtPosition,
  findSilenceAfterEachTurn,
  findTurnIndexesAtPosition,
} from './turns'

/** The list scrolls smoothly over at most this many turns, and jumps over more. */
const MAX_SMOOTH_TURNS = 2

interface TranscriptViewProps {
  turns: readonly TranscriptTurn[]
  playback: Playback
}

/**
 * Shows a transcript that follows the player. Each turn has a button that starts the player there. The Tab key
 * reaches only the button of the spoken turn, and the arrow keys move between the buttons.
 */
export function TranscriptView({ turns, playback }: TranscriptViewProps) {
  const silences = useMemo(() => findSilenceAfterEachTurn(turns), [turns])
  const highlightedTurns = parseIndexes(
    usePlaybackSlice(playback, ({ position }) =>
      findHighlightedTurnIndexesAtPosition(turns, position).join(),
    ),
  )
  const playingTurns = parseIndexes(
    usePlaybackSlice(playback, ({ position, isPlaying }) =>
      isPlaying ? findTurnIndexesAtPosition(turns, position).join() : '',
    ),
  )
  const isPlaying = usePlaybackSlice(playback, player => player.isPlaying)
  const highlightedIndex = highlightedTurns.at(-1) ?? 0
  const list = useScrollToTurn(highlightedIndex)
  const [focusedIndex, setFocusedIndex] = useState<number>()
  const tabStop = focusedIndex ?? highlightedIndex
  return (
    <ol
      ref={list}
      className={styles.turns}
      data-playing={isPlaying || undefined}
      onKeyDown={event => moveFocusByArrowKey(event, ARROW_KEY_STEPS.vertical)}
      onBlur={() => setFocusedIndex(undefined)}
    >
      {turns.map((turn, index) => {
        const isHighlighted = highlightedTurns.includes(index)
        const silence = silences[index]
        return (
          <Fragment key={turn.BeginOffsetMillis + turn.ParticipantRole}>
            <TranscriptTurnView
              {...{ turn, index, isHighlighted, playback }}
              isPlaying={playingTurns.includes(index)}
              isTabStop={index === tabStop}
              onFocus={setFocusedIndex}
            />
            {silence && <SilenceMarker silence={silence} playback={playback} />}
          </Fragment>
        )
      })}
    </ol>
  )
}

/** Parses the indexes of turns. The selector returns them as text, because a new array would cause a render each time. */
function parseIndexes(text: string): number[] {
  return text ? text.split(',').map(Number) : []
}

/** Scrolls the spoken turn to the middle of the scrollable parent. */
function useScrollToTurn(index: number) {
  const list = useRef<HTMLOListElement>(null)
  const lastIndex = useRef(-1)
  useEffect(() => {
    const turn = list.current?.querySelectorAll('[data-turn]')[index]
    const scroller = findScroller(list.current)
    const isNear = Math.abs(index - lastIndex.current) <= MAX_SMOOTH_TURNS
    const isBeginning = index === 0 && lastIndex.current < 0
    lastIndex.current = index
    // When a call opens, the content above the transcript must stay visible.
    if (!turn || !scroller || isBeginning) return
    const [inner, outer] = [turn.getBoundingClientRect(), scroller.getBoundingClientRect()]
    const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches
    scroller.scrollBy({
      top: inner.top + inner.height / 2 - (outer.top + outer.height / 2),
      behavior: isNear && !prefersReducedMotion ? 'smooth' : 'instant',
    })
  }, [index])
  return list
}

/** Finds the element to scroll. `scrollIntoView` would scroll the page as well. */
function findScroller(element: Element | null): Element | null {
  const parent = element?.parentElement
  if (!parent || /auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent ?? null
  return findScroller(parent)
}
