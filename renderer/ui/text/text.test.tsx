import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { splitTextByMatches } from './highlight'
import { HighlightedText } from './highlighted-text'
import { Text, TextVariant } from './text'

it('has the style of its variant, which the props `weight` and `style` override', () => {
  render(
    <>
      <Text
        as="span"
        fontStyle={TextVariant.Small}
        weight={600}
        style={{ color: 'red' }}
        color="blue"
        text="One"
      />
      <Text>Two</Text>
    </>,
  )
  const [one, two] = [screen.getByText('One'), screen.getByText('Two')]
  expect([one.tagName, one.style.fontWeight, one.style.color]).toEqual(['SPAN', '600', 'red'])
  expect([two.tagName, two.style.fontWeight]).toEqual(['P', ''])
  expect(one.className).not.toBe(two.className)
})

const PHONE = ['-', ' ', '(', ')']

it.each([
  ['Anna Bauer', ['BA'], [], 'Anna [Ba]uer'],
  ['Anna Bauer', ['', 'xyz'], [], 'Anna Bauer'],
  ['(555) 012-3456', ['5550'], [], '(555) 012-3456'],
  ['(555) 012-3456', ['5550'], PHONE, '([555) 0]12-3456'],
  ['(555) 012-3456', ['(555)', '3456'], PHONE, '([555]) 012-[3456]'],
  ['ananas', ['ana'], [], '[anana]s'],
  ['İzmir 9', ['9'], [], 'İzmir [9]'],
  ['José Núñez', ['nun'], [], 'José [Núñ]ez'],
  ['José Núñez'.normalize('NFD'), ['NÚN'], [], 'José [Núñ]ez'.normalize('NFD')],
  ['김각수', ['가'], [], '김[각]수'],
])('marks in "%s" the matches of %o, ignoring %o', (text, queries, ignored, marked) => {
  const parts = splitTextByMatches(text, queries, ignored)
  expect(parts.map(part => (part.isMatch ? `[${part.text}]` : part.text)).join('')).toBe(marked)
})

it('shows the whole text with its matches marked', () => {
  const { container } = render(<HighlightedText query={['10', '']}>101</HighlightedText>)
  expect([container.textContent, container.querySelector('mark')?.textContent]).toEqual(['101', '10'])
})
