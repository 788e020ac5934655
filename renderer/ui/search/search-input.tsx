import { Search } from 'lucide-react'
import { type ComponentProps, type Ref, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { CloseButton } from '../button/close-button'
import { classNames } from '../theme/class-names'
import { formatTypedSearch } from './format-typed-search'
import styles from './search-input.module.css'
import { SearchValue } from './search-value'
import { useSearchValue } from './use-search-value'

interface SearchInputProps extends Omit<ComponentProps<'div'>, 'onChange' | 'ref'> {
  placeholder?: string
  inputLabel: string
  /** The text to show, if the caller stores it. Otherwise the field stores it itself. */
  value?: string | undefined
  /** Fields with the same key share their search, even if one mounts after the other has unmounted. */
  shareKey?: string
  onChange?: (value: SearchValue) => void
  onClear?: () => void
  /** Refers to the input element. */
  ref?: Ref<HTMLInputElement>
}

export function SearchInput({
  placeholder,
  inputLabel,
  value,
  shareKey,
  onChange,
  onClear,
  ref,
  className,
  ...attributes
}: SearchInputProps) {
  const { t } = useTranslation()
  const { searchValue, setInputString } = useSearchValue({ shareKey })
  const row = useRef<HTMLDivElement>(null)
  const shown = value ?? searchValue.label

  const handleInput = (input: HTMLInputElement) => {
    if (value === undefined) setInputString(input.value)
    onChange?.(formatTypedSearch(input))
  }
  const clear = () => {
    setInputString('')
    onChange?.(SearchValue.empty)
    onClear?.()
    row.current?.querySelector('input')?.focus()
  }
  return (
    <div {...attributes} ref={row} className={classNames(styles.search, className)}>
      <Search className={styles.icon} size={16} aria-hidden />
      <input
        ref={ref}
        type="text"
        autoComplete="off"
        className={styles.input}
        aria-label={inputLabel}
        placeholder={placeholder}
        value={shown}
        onChange={event => handleInput(event.currentTarget)}
      />
      {shown && <CloseButton aria-label={t('global.clearSearch')} onClick={clear} />}
    </div>
  )
}
