import { Field as ArkField } from '@ark-ui/react/field'
import type { ComponentProps } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './field.module.css'

function Root({ className, ...attributes }: ComponentProps<typeof ArkField.Root>) {
  return <ArkField.Root {...attributes} className={classNames(styles.root, className)} />
}

function Label({ className, children, ...attributes }: ComponentProps<typeof ArkField.Label>) {
  return (
    <ArkField.Label {...attributes} className={classNames(styles.label, className)}>
      {children}
      <ArkField.RequiredIndicator className={styles.required} />
    </ArkField.Label>
  )
}

function HelperText({ className, ...attributes }: ComponentProps<typeof ArkField.HelperText>) {
  return <ArkField.HelperText {...attributes} className={classNames(styles.helper, className)} />
}

function ErrorText({ className, ...attributes }: ComponentProps<typeof ArkField.ErrorText>) {
  return <ArkField.ErrorText {...attributes} className={classNames(styles.error, className)} />
}

/** Connects a control with its label, help text and error for screen readers. */
export const Field = { Root, Label, HelperText, ErrorText }
