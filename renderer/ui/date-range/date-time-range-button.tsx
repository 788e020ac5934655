import { CalendarDays, Check } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getToday } from '@/core/formats/dates'
import { IconButtonVariant } from '../button/icon-button'
import { ButtonVariant } from '../button/vantri-button'
import { IconMenuButton } from '../menu/icon-menu-button'
import { MenuButton } from '../menu/menu-button'
import { MenuListItem } from '../menu/menu-list-item'
import { MenuPlacement } from '../menu/popup'
import { DATE_RANGE_PRESETS, type DateTimeRange, findDateRangePreset } from './date-range-presets'
import { DateTimeRangeModal } from './date-time-range-modal'
import { ReportingDateTimeRangeModal } from './reporting-date-time-range-modal'

const PRESETS = ['today', 'yesterday', 'last7Days', 'last14Days', 'last30Days'] as const
export const EXTENDED_DATE_RANGE_PRESETS = [...PRESETS, 'last60Days', 'last90Days'] as const
type Entry = (typeof EXTENDED_DATE_RANGE_PRESETS)[number] | 'customRange'

interface Choice {
  entry: Entry | undefined
  range: DateTimeRange
}

interface DateTimeRangeButtonProps {
  /** The range that the page applies. */
  dateTimeRange: DateTimeRange | undefined
  /**
   * Called with `isChosen` false if the user did not select the range: on mount, with today if there is no range, and
   * after `dateTimeRange` has changed.
   */
  onValueChange: (range: DateTimeRange, isChosen: boolean) => void
  /** Whether the range can be empty. If not, the default is today. */
  isOptional?: boolean
  /** Renders an icon button. */
  useQuickActionButton?: boolean
  /** Offers the last 60 and 90 days too. */
  useExtendedDates?: boolean
  menuPlacement?: MenuPlacement
  /** Whether custom ranges consist of whole days. */
  dateOnly?: boolean
  /** `report` is the look of the reporting dashboards. */
  appearance?: 'app' | 'report'
  /** The time zone of the range. The default is that of this computer. */
  timeZone?: string
}

export function DateTimeRangeButton({
  dateTimeRange,
  onValueChange,
  isOptional = false,
  useQuickActionButton = false,
  useExtendedDates = false,
  menuPlacement = MenuPlacement.BottomRight,
  dateOnly = false,
  appearance = 'app',
  timeZone,
}: DateTimeRangeButtonProps) {
  const { t } = useTranslation()
  const presets = useExtendedDates ? EXTENDED_DATE_RANGE_PRESETS : PRESETS
  const [isModalOpen, setIsModalOpen] = useState(false)
  const isGiven = Boolean(dateTimeRange?.after || dateTimeRange?.before)
  const [chosen, setChosen] = useState<Choice>(() =>
    isGiven ? recognise(dateTimeRange) : { entry: isOptional ? undefined : 'today', range: {} },
  )

  /** Returns the menu entry for a range. If that is a preset, the range is the exact one of the preset. */
  function recognise(range: DateTimeRange = {}): Choice {
    const preset = findDateRangePreset(range, presets, getToday(timeZone))
    return preset
      ? { entry: preset, range: DATE_RANGE_PRESETS[preset](getToday(timeZone)) }
      : { entry: 'customRange', range }
  }
  const apply = (next: Choice, isChosen: boolean) => {
    setChosen(next)
    onValueChange(next.range, isChosen)
  }
  const choose = (entry: Entry) => {
    if (entry === 'customRange') setIsModalOpen(true)
    else apply({ entry, range: DATE_RANGE_PRESETS[entry](getToday(timeZone)) }, true)
  }

  const begin = useEffectEvent(() => {
    if (isOptional && !isGiven) return
    apply(recognise(isGiven ? dateTimeRange : DATE_RANGE_PRESETS.today(getToday(timeZone))), false)
  })
  const adopt = useEffectEvent(() => {
    if (dateTimeRange && !DATE_RANGE_PRESETS.areEqual(dateTimeRange, chosen.range)) {
      apply(recognise(dateTimeRange), false)
    }
  })
  useEffect(() => begin(), [])
  const [after, before] = [dateTimeRange?.after?.toString(), dateTimeRange?.before?.toString()]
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
    const time = chosen.range[bound]?.toDate('UTC')
    const inUtc = { timeZone: 'UTC' }
    const date = dateOnly
      ? time?.toLocaleDateString(undefined, inUtc)
      : time?.toLocaleString(undefined, inUtc)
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
    selectedIndex: chosen.entry ? entries.indexOf(chosen.entry) : -1,
    onSelect: choose,
    menuOptions: { width: '18.75rem', maxHeight: '35vh', placement: menuPlacement },
  }
  const RangeModal = appearance === 'report' ? ReportingDateTimeRangeModal : DateTimeRangeModal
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
              {chosen.entry && <div>{t(`dateDropdown.${chosen.entry}`)}</div>}
              {summary}
            </>
          }
        />
      ) : (
        <MenuButton
          {...menu}
          appearance={appearance}
          leftIcon={CalendarDays}
          variant={ButtonVariant.Default_200}
          placeholder={t('dateTimeRange.buttonPlaceholder')}
          tooltipLabel={summary}
        />
      )}
      <RangeModal
        isOpen={isModalOpen}
        dateTimeRange={chosen.range}
        dateOnly={dateOnly}
        timeZone={timeZone}
        onClose={() => setIsModalOpen(false)}
        onSet={range => apply(recognise(range), true)}
      />
    </>
  )
}
