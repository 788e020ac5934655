/*
 * Builds a table of button elements, grouped by component name and then by the state that each one
 * shows. The elements are made once, when the module loads, and no click handlers are attached to
 * them. Variants come from each component's own variant table through one helper, so a new variant
 * gets its sample without an edit here, while icons, sizes and disabled states are written by
 * hand.
 */
import { ArrowRight, Phone } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ImageIconButton } from '@/ui/button/image-icon-button'
import { TextButton, TextButtonVariant } from '@/ui/button/text-button'
import { ButtonVariant, ReportingButton, VantriButton } from '@/ui/button/vantri-button'
import type { SamplesByComponent } from '../samples'

/**
 * The color goes into the data URL unescaped, so pass a plain name such as white or gold. A #
 * would start the URL's fragment and cut the SVG short.
 */
const createCircleImage = (color: string) =>
  `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2 2"><circle cx="1" cy="1" r="1" fill="${color}"/></svg>`

/**
 * Keys each sample by the variant's value, not by its name in the table, so two names that share a
 * value give a single sample.
 */
function createVariantSamples<Name extends string>(
  names: Record<string, Name>,
  render: (name: Name) => ReactNode,
) {
  return Object.fromEntries(Object.values(names).map(name => [name, render(name)]))
}

/**
 * Later keys win in these literals: a variant whose value was "disabled" would lose its sample to
 * the handwritten one below the spread.
 */
export const samples: SamplesByComponent = {
  VantriButton: {
    ...createVariantSamples(ButtonVariant, variant => <VantriButton variant={variant}>Call</VantriButton>),
    disabled: <VantriButton disabled>Call</VantriButton>,
    loading: <VantriButton isLoading>Call</VantriButton>,
    'with icons': (
      <VantriButton leftIcon={Phone} rightIcon={ArrowRight}>
        Call
      </VantriButton>
    ),
    small: (
      <VantriButton size="sm" leftIcon={Phone}>
        Call
      </VantriButton>
    ),
    'in reports': <ReportingButton>Export</ReportingButton>,
  },
  IconButton: {
    ...createVariantSamples(IconButtonVariant, variant => (
      <IconButton actionIcon={Phone} variant={variant} tooltipText="Call" />
    )),
    disabled: <IconButton actionIcon={Phone} tooltipText="Call" disabled />,
    small: <IconButton actionIcon={Phone} tooltipText="Call" size="sm" />,
  },
  TextButton: {
    plain: <TextButton>More</TextButton>,
    ...createVariantSamples(TextButtonVariant, variant => (
      <TextButton variant={variant} rightIcon={ArrowRight}>
        More
      </TextButton>
    )),
  },
  ImageIconButton: {
    'with an image': (
      <ImageIconButton title="Call" icon={createCircleImage('white')} hoverIcon={createCircleImage('gold')} />
    ),
    disabled: <ImageIconButton title="Call" icon={createCircleImage('white')} disabled />,
  },
}
