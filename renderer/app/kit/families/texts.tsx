/*
 * Supplies samples of the text components. Those of `Text` and `AlertBanner` are generated from a
 * list of variants, and each variant serves as both caption and prop.
 */
import { Info } from 'lucide-react'
import { AlertBanner } from '@/ui/text/alert-banner'
import { CenteredMessage } from '@/ui/text/centered-message'
import { HighlightedText } from '@/ui/text/highlighted-text'
import { LazyMarkdown } from '@/ui/text/lazy-markdown'
import { Text, TextVariant } from '@/ui/text/text'
import type { SamplesByComponent } from '../samples'

/**
 * A new value in `TextVariant` gets its sample without a change here, while the banner types are
 * listed by hand. In the number sample, '5550' isn't contiguous in '(555) 012-3456': a bracket and
 * a space interrupt it, and both are among the filters.
 */
export const samples: SamplesByComponent = {
  Text: Object.fromEntries(
    Object.values(TextVariant).map(variant => [
      variant,
      <Text key={variant} fontStyle={variant} text="Bright Smile" />,
    ]),
  ),
  AlertBanner: Object.fromEntries(
    (['warning', 'success', 'primary', 'neutral'] as const).map(type => [
      type,
      <AlertBanner key={type} type={type} icon={<Info size={20} aria-hidden />}>
        Your password ends on Friday.
      </AlertBanner>,
    ]),
  ),
  HighlightedText: {
    'of a name': <HighlightedText query={['be', 'an']}>Anna Bell</HighlightedText>,
    'of a number': (
      <HighlightedText query="5550" permutationFilters={['(', ')', ' ', '-']}>
        (555) 012-3456
      </HighlightedText>
    ),
  },
  LazyMarkdown: {
    'from outside': <LazyMarkdown>{'The office is **closed** on [Monday](/calls).'}</LazyMarkdown>,
  },
  CenteredMessage: { 'without a selection': <CenteredMessage message="No Voicemail Selected" /> },
}
