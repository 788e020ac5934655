// Layout components for the sections of the settings.
import type { ComponentProps } from 'react'
import { ScrollPane } from '../scroll/scroll-pane'
import { classNames } from '../theme/class-names'
import styles from './settings-layout.module.css'

type BoxProps = ComponentProps<'div'>

interface SettingsPageBodyProps extends BoxProps {
  /** Heading with the name of the section. Not needed if the first card starts with the name. */
  title?: string
}

/** The scrollable content of a section. */
export function SettingsPageBody({ title, className, children, ...attributes }: SettingsPageBodyProps) {
  return (
    <ScrollPane {...attributes} className={classNames(styles.pageBody, className)}>
      {title && <h2 className={styles.title}>{title}</h2>}
      {children}
    </ScrollPane>
  )
}

interface SettingsPanelProps extends BoxProps {
  /** Whether the panel fills the remaining height, as a list that scrolls inside it needs. */
  isTall?: boolean
}

export function SettingsPanel({ isTall = false, className, ...attributes }: SettingsPanelProps) {
  return <div {...attributes} className={classNames(styles.panel, isTall && styles.tall, className)} />
}

export function SettingsCardStack({ className, ...attributes }: BoxProps) {
  return <div {...attributes} className={classNames(styles.stack, className)} />
}

/** A list with a border around it. Each `li` contains the text of an entry and its buttons. */
export function BorderedSettingsList({ className, ...attributes }: ComponentProps<'ul'>) {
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
