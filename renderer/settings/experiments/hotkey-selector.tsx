import { useTranslation } from 'react-i18next'
import { Field } from '@/ui/fields/field'
import { Switch } from '@/ui/fields/switch'
import { Dropdown } from '@/ui/select/dropdown'
import { HOTKEY_KEYS, HOTKEY_MODIFIERS } from '../../../bridge/copied-number-hotkey'
import styles from './experiments.module.css'
import { formatKeyboardKey, type KeyCombination } from './hotkey'

interface HotkeySelectorProps {
  hotkey: KeyCombination
  onChange: (hotkey: KeyCombination) => void
}

export function HotkeySelector({ hotkey, onChange }: HotkeySelectorProps) {
  const { t } = useTranslation()
  const { modifiers, key } = hotkey
  const toggleModifier = (name: string, isOn: boolean) =>
    onChange({ key, modifiers: isOn ? [...modifiers, name] : modifiers.filter(other => other !== name) })
  return (
    <>
      <b>{t('experimentsState.globalPhoneCapture.configureTitle')}</b>
      <div className={styles.modifiers}>
        {HOTKEY_MODIFIERS.map(name => (
          <Switch
            key={name}
            id={`hotkey-toggle-${formatKeyboardKey(name)}`}
            checked={modifiers.includes(name)}
            onCheckedChange={isOn => toggleModifier(name, isOn)}
          >
            {formatKeyboardKey(name)}
          </Switch>
        ))}
      </div>
      <Field.Root className={styles.key}>
        <Field.Label>{t('experimentsState.globalPhoneCapture.keyLabel')}</Field.Label>
        <Dropdown
          placeholder="-"
          items={HOTKEY_KEYS.map(value => ({ value, content: value }))}
          selectedIndex={HOTKEY_KEYS.indexOf(key)}
          onSelect={selectedKey => onChange({ modifiers, key: selectedKey })}
        />
      </Field.Root>
    </>
  )
}
