/*
 * Lets the user pick a language or automatic detection. The selection comes from the stored
 * settings and not from the mutation, so the old language stays selected until
 * `changePreferredLanguage` has stored the new one.
 */
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useAppSetting } from '@/core/settings/stored-settings'
import { TextButtonVariant } from '@/ui/button/text-button'
import { DropdownSelectButton } from '@/ui/select/dropdown-select-button'
import { changePreferredLanguage, LANGUAGE_CODES } from './languages'
import { ProfileBlockLayout } from './profile-block-layout'

export function LanguageBlock() {
  const { t } = useTranslation()
  const preferred = useAppSetting(settings => settings.language.preferredLanguage)
  // If the texts cannot be loaded, the rejection ends in this mutation and not as an unhandled
  // promise.
  const languageChange = useMutation({ mutationFn: changePreferredLanguage })
  // Automatic detection must stay first: an unset preference matches its undefined value at index
  // 0, and the fallback below relies on that position too. The code 'es' is at index 4 of the
  // language codes and so at 5 here.
  const options = [
    { value: undefined, content: t('languageSelector.autoDetect') },
    ...LANGUAGE_CODES.map(code => ({ value: code, content: t(`languageSelector.languages.${code}`) })),
  ]
  // A stored language that is no longer offered counts as automatic detection.
  const selectedIndex = Math.max(
    0,
    options.findIndex(({ value }) => value === preferred),
  )
  return (
    <ProfileBlockLayout id="language" title={t('profileSettings.language')}>
      <p id="language-in-use">{options[selectedIndex]?.content}</p>
      <DropdownSelectButton
        variant={TextButtonVariant.Gray_1300}
        labelledBy="language-in-use"
        items={options}
        selectedIndex={selectedIndex}
        onSelect={language => languageChange.mutate(language)}
        menuOptions={{ width: '25rem' }}
      >
        {t('languageSelector.selectLanguage')}
      </DropdownSelectButton>
    </ProfileBlockLayout>
  )
}
