import { expect, it } from 'vitest'
import { mountApp } from './mount-app'

it('adds no listener for the iterations of animations, which would use processor time all day', () => {
  const root = document.createElement('div')
  root.id = 'root'
  document.body.append(root)
  const events: string[] = []
  mountApp(element => {
    for (const type of ['animationiteration', 'animationend']) {
      for (const target of [element, document.body]) target.addEventListener(type, () => events.push(type))
    }
  })
  root.dispatchEvent(new Event('animationiteration', { bubbles: true }))
  root.dispatchEvent(new Event('animationend', { bubbles: true }))
  expect(events).toEqual(['animationend', 'animationend'])
  root.remove()
})
