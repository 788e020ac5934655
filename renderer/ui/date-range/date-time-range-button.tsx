import { CalendarDays, Check } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButtonVariant } from '../button/icon-button'
import { ButtonVariant } from '../button/vantri-button'
import { IconMenuButton } from '../menu/icon-menu-button'
import { MenuButton } from '../menu/menu-button'
import { MenuListItem } from '../menu/menu-list-item'
import { MenuPlacement } from '../menu/popup'
import { DATE_RANGE_PRESETS, type DateTimeRange, findPreset } from './date-range-presets'
import { DateTimeRangeModal } from './date-time-range-modal'

const PRESETS = ['today', 'yesterday', 'last7Days', 'last14Days', 'last30Days'] as const
const EXTENDED_PRESETS = [...PRESETS, 'last60Days', 'last90Days'] as const
type Entry = (typeof EXTENDED_PRESETS)[number] | 'customRange'

interface Choice {
  entry: Entry
  range: DateTimeRange
}

interface DateTimeRangeButtonProps {
  /** The range that the page applies. */
  dateTimeRange: DateTimeRange | undefined
  /** Also told today's range where the page begins without one, and a preset's present range for an older one. */
  onValueChange: (range: DateTimeRange) => void
  /** Only an icon. */
  useQuickActionButton?: boolean
  /** Offers the last 60 and 90 days too. */
  useExtendedDates?: boolean
  menuPlacement?: MenuPlacement
  /** Custom ranges are of whole days. */
  dateOnly?: boolean
  /** The present where the range counts, where that is not this machine's. */
  getNow?: () => Date
}

export function DateTimeRangeButton({
  dateTimeRange,
  onValueChange,
  useQuickActionButton = false,
  useExtendedDates = false,
  menuPlacement = MenuPlacement.BottomRight,
  dateOnly = false,
  getNow = () => new Date(),
}: DateTimeRangeButtonProps) {
  const { t } = useTranslation()
  const presets = useExtendedDates ? EXTENDED_PRESETS : PRESETS
  const [isModalOpen, setIsModalOpen] = useState(false)
  const isGiven = Boolean(dateTimeRange?.after || dateTimeRange?.before)
  const [chosen, setChosen] = useState<Choice>(() =>
    isGiven ? recognise(dateTimeRange) : { entry: 'today', range: {} },
  )

  /** The entry that a range belongs to, with the range as that entry gives it now. */
  function recognise(range: DateTimeRange = {}): Choice {
    const preset = findPreset(range, presets, getNow())
    return preset
      ? { entry: preset, range: DATE_RANGE_PRESETS[preset](getNow()) }
      : { entry: 'customRange', range }
  }
  const apply = (next: Choice) => {
    setChosen(next)
    onValueChange(next.range)
  }
  const choose = (entry: Entry) => {
    if (entry === 'customRange') setIsModalOpen(true)
    else apply({ entry, range: DATE_RANGE_PRESETS[entry](getNow()) })
  }

  const begin = useEffectEvent(() => {
    if (isGiven) apply(recognise(dateTimeRange))
    else choose('today')
  })
  const adopt = useEffectEvent(() => {
    if (dateTimeRange && !DATE_RANGE_PRESETS.areEqual(dateTimeRange, chosen.range)) {
      apply(recognise(dateTimeRange))
    }
  })
  useEffect(() => begin(), [])
  const [after, before] = [dateTimeRange?.after?.getTime(), dateTimeRange?.before?.getTime()]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page may pass the same range as a new object
  useEffect(() => adopt(), [after, before])

  const entries: Entry[] = [...presets, 'customRange']
  const items = entries.map(entry => {
    const label = t(`dateDropdown.${entry}`)
    const isChosen = entry === chosen.entry
    return {
      value: entry,
      buttonLabel: label,
      content: isChosen ? <MenuListItem primaryText={label} rightContent={<Check size={16} />} /> : label,
    }
  })
  const describe = (bound: 'after' | 'before') => {
    const instant = chosen.range[bound]
    const date = dateOnly ? instant?.toLocaleDateString() : instant?.toLocaleString()
    return date && <div>{t(`dateTimeRange.${bound}`, { date })}</div>
  }
  const { after: from, before: until } = chosen.range
  const summary =
    from || until ? (
      <>
        {describe('after')}
        {describe('before')}
      </>
    ) : (
      t('dateTimeRange.selectDateRange')
    )
  const menu = {
    items,
    selectedIndex: entries.indexOf(chosen.entry),
    onSelect: choose,
    menuOptions: { width: '18.75rem', maxHeight: '35vh', placement: menuPlacement },
  }
  return (
    <>
      {useQuickActionButton ? (
        <IconMenuButton
          {...menu}
          icon={CalendarDays}
          variant={IconButtonVariant.Default_200}
          ariaLabel={t('dateTimeRange.selectDateRange')}
          tooltipText={
            <>
              <div>{t(`dateDropdown.${chosen.entry}`)}</div>
              {summary}
            </>
          }
        />
      ) : (
        <MenuButton
          {...menu}
          leftIcon={CalendarDays}
          variant={ButtonVariant.Default_200}
          placeholder={t('dateTimeRange.buttonPlaceholder')}
          tooltipLabel={summary}
        />
      )}
      <DateTimeRangeModal
        isOpen={isModalOpen}
        dateTimeRange={chosen.range}
        dateOnly={dateOnly}
        getNow={getNow}
        onClose={() => setIsModalOpen(false)}
        onSet={range => apply(recognise(range))}
      />
    </>
  )
}
