// The pieces that every settings section is laid out with.
import type { ComponentProps } from 'react'
import { ScrollPane } from '../scroll/scroll-pane'
import { classNames } from '../theme/class-names'
import styles from './settings-layout.module.css'

type BoxProps = ComponentProps<'div'>

interface SettingsPageBodyProps extends BoxProps {
  /** The section's name, unless its first card begins with it. */
  title?: string
}

/** The scrolling column of a section. */
export function SettingsPageBody({ title, className, children, ...attributes }: SettingsPageBodyProps) {
  return (
    <ScrollPane {...attributes} className={classNames(styles.pageBody, className)}>
      {title && <h2 className={styles.title}>{title}</h2>}
      {children}
    </ScrollPane>
  )
}

interface SettingsPanelProps extends BoxProps {
  /** For a list that scrolls inside: it takes the height that is left. */
  isTall?: boolean
}

export function SettingsPanel({ isTall = false, className, ...attributes }: SettingsPanelProps) {
  return <div {...attributes} className={classNames(styles.panel, isTall && styles.tall, className)} />
}

/** Cards below each other. */
export function SettingsCardStack({ className, ...attributes }: BoxProps) {
  return <div {...attributes} className={classNames(styles.stack, className)} />
}

/** Entries below each other in one frame: each `li` holds its words and what can be done with it. */
export function SettingsList({ className, ...attributes }: ComponentProps<'ul'>) {
  return <ul {...attributes} className={classNames(styles.list, className)} />
}

interface SettingsCardHeaderProps extends BoxProps {
  roundBottomCorners?: boolean
}

export function SettingsCardHeader({
  roundBottomCorners,
  className,
  ...attributes
}: SettingsCardHeaderProps) {
  return (
    <div
      {...attributes}
      className={classNames(styles.cardHeader, roundBottomCorners && styles.roundBottomCorners, className)}
    />
  )
}

export function SettingsCardRow({ className, ...attributes }: BoxProps) {
  return <div {...attributes} className={classNames(styles.cardRow, className)} />
}
