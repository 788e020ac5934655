import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { TFunction } from 'i18next'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { ensureLocaleBundles } from '@/core/texts/language-bundles'
import { Dropdown } from '../select/dropdown'
import { ConfirmDialog } from './confirm-dialog'
import { ConfirmModal } from './confirm-modal'
import { closeConfirmationDialog, openConfirmationDialog } from './confirmation'
import { ModalDialog } from './modal-dialog'
import { setModalState, useIsAnyModalOpen, useModalState } from './modal-state'
import { UnsavedChangesDialog } from './unsaved-changes-dialog'

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

const waitForFrames = async () => {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
}

/** Waits until the dialog has the focus, and handles Escape and clicks outside. */
const expectFocusInside = async () => {
  await waitFor(() => expect(screen.getByRole('dialog').contains(document.activeElement)).toBe(true))
  await waitForFrames()
}

describe('a dialog', () => {
  const onClose = vi.fn()
  beforeEach(() => onClose.mockClear())

  it('stays open on Escape while a list in it is open', async () => {
    const dialog = (isExpanded: boolean) => (
      <ModalDialog open title="Add" onClose={onClose}>
        <input aria-label="Spot" role="combobox" aria-expanded={isExpanded} aria-controls="spots" />
        <button type="button">Help</button>
      </ModalDialog>
    )
    const { rerender } = render(dialog(true))
    await expectFocusInside()
    screen.getByRole('combobox').focus()
    await userEvent.keyboard('{Escape}')
    screen.getByRole('button', { name: 'Help' }).focus()
    await userEvent.keyboard('{Escape}')
    expect(onClose).not.toHaveBeenCalled()
    rerender(dialog(false))
    await userEvent.keyboard('{Escape}')
    expect(onClose).toHaveBeenCalledOnce()
  })

  it('returns the focus when it closes, also if its content took the focus on mount', async () => {
    const page = (open: boolean) => (
      <>
        <button type="button">Opener</button>
        <ModalDialog open={open} title="Add">
          <input ref={element => element?.focus()} />
        </ModalDialog>
      </>
    )
    const { rerender } = render(page(false))
    const opener = screen.getByRole('button', { name: 'Opener' })
    opener.focus()
    rerender(page(true))
    await waitFor(() => expect(screen.queryByRole('button', { name: 'Opener' })).toBeNull())
    rerender(page(false))
    await waitFor(() => expect(document.activeElement).toBe(opener))
  })

  it('above another dialog has the focus before its first frame, and its fields can take it', async () => {
    const page = (open: boolean) => (
      <>
        <ModalDialog open title="Schedule">
          <button type="button">Add</button>
        </ModalDialog>
        <ModalDialog open={open} title="Closure">
          <input />
        </ModalDialog>
      </>
    )
    const { rerender } = render(page(false))
    await expectFocusInside()
    rerender(page(true))
    expect(document.activeElement).toBe(screen.getByRole('dialog', { name: 'Closure' }))
    screen.getByRole('textbox').focus()
    expect(document.activeElement).toBe(screen.getByRole('textbox'))
  })

  it('leaves the caret where the user was typing when a question above it closes', async () => {
    const page = (isAsking: boolean) => (
      <>
        <ModalDialog open title="Add">
          <input defaultValue="Room" />
        </ModalDialog>
        <ModalDialog open={isAsking} title="Unsaved changes">
          <button type="button">Stay</button>
        </ModalDialog>
      </>
    )
    const { rerender } = render(page(false))
    await expectFocusInside()
    const field = screen.getByRole('textbox')
    await userEvent.type(field, ' 1')
    rerender(page(true))
    expect(document.activeElement).not.toBe(field)
    rerender(page(false))
    // The focus returns in a timeout.
    await new Promise(resolve => setTimeout(resolve))
    await userEvent.keyboard('2')
    expect(field).toHaveProperty('value', 'Room 12')
  })

  it('keeps the focus in its field when the user clicks what a browser extension has added', async () => {
    const extensionButton = document.createElement('button')
    document.body.append(extensionButton)
    render(
      <ModalDialog open title="Add">
        <input defaultValue="Room" />
      </ModalDialog>,
    )
    await expectFocusInside()
    const field = screen.getByRole('textbox')
    await userEvent.type(field, ' 1')
    await userEvent.click(extensionButton)
    await userEvent.keyboard('2')
    expect(field).toHaveProperty('value', 'Room 12')
    extensionButton.remove()
  })

  it.each([
    ['typed text', () => userEvent.type(screen.getByRole('textbox'), 'Room 12')],
    ['a pressed filter', () => press('Missed')],
    [
      'a selected option',
      async () => {
        await userEvent.click(screen.getByRole('combobox'))
        await userEvent.click(await screen.findByRole('option'))
      },
    ],
  ])('does not discard %s when the user clicks outside', async (_description, enter) => {
    render(
      <ModalDialog open title="Add" onClose={onClose}>
        <input aria-label="Note" />
        <button type="button" aria-pressed={false}>
          Missed
        </button>
        <Dropdown aria-label="Assignee" items={[{ value: 3, content: 'Mia Hart' }]} />
      </ModalDialog>,
    )
    await expectFocusInside()
    const pressOutside = async () => {
      const backdrop = document.querySelector('[data-part="backdrop"]')
      if (backdrop) await userEvent.click(backdrop)
      // The dialog library closes a dialog one frame after the press.
      await waitForFrames()
    }
    await pressOutside()
    expect(onClose).toHaveBeenCalledOnce()
    await enter()
    await pressOutside()
    expect(onClose).toHaveBeenCalledOnce()
  })

  it('cannot be closed while its action is pending', async () => {
    render(
      <ConfirmDialog
        open
        title="Delete?"
        message="For good."
        cancelLabel="Cancel"
        confirmLabel="Delete"
        isLoading
        onClose={onClose}
        onConfirm={onClose}
      />,
    )
    await userEvent.keyboard('{Escape}')
    for (const name of ['Close', 'Cancel', 'Delete']) await press(name)
    expect(onClose).not.toHaveBeenCalled()
  })
})

it('asks before unsaved changes are lost', async () => {
  const blocker = { state: 'blocked', proceed: vi.fn(), reset: vi.fn() }
  const { rerender } = render(<UnsavedChangesDialog blocker={blocker} />)
  await press('Stay on page')
  await press('Discard changes')
  expect([blocker.reset, blocker.proceed].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  rerender(<UnsavedChangesDialog blocker={{ state: 'unblocked' }} />)
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
})

describe('a confirmation dialog', () => {
  const onConfirm = vi.fn()
  const onCancel = vi.fn()
  const openConfirmation = (options = {}) =>
    act(() =>
      openConfirmationDialog({
        getTexts: () => ({ message: 'Sure?', confirmText: 'Yes' }),
        onConfirm,
        onCancel,
        ...options,
      }),
    )
  const expectNoQuestion = () => waitFor(() => expect(screen.queryByText('Sure?')).toBeNull())

  beforeEach(() => {
    onConfirm.mockClear()
    onCancel.mockClear()
    render(<ConfirmModal />)
  })
  afterEach(async () => {
    act(() => closeConfirmationDialog())
    await act(() => appI18n.changeLanguage('en'))
  })

  it('is skipped once the user has checked the checkbox and confirmed', async () => {
    openConfirmation({
      dontShowAgainKey: 'switch-pbx',
      getTexts: () => ({ message: 'Sure?', confirmText: 'Yes', cancelText: 'No' }),
    })
    await userEvent.click(screen.getByRole('checkbox'))
    await press('No')
    await expectNoQuestion()
    openConfirmation({ dontShowAgainKey: 'switch-pbx' })
    expect(screen.getByRole('checkbox')).toHaveProperty('checked', false)
    await userEvent.click(screen.getByRole('checkbox'))
    await press('Yes')
    await expectNoQuestion()
    expect(onConfirm).toHaveBeenCalledOnce()

    openConfirmation({ dontShowAgainKey: 'switch-pbx' })
    expect(onConfirm).toHaveBeenCalledTimes(2)
    expect(screen.queryByText('Sure?')).toBeNull()
  })

  it('changes its language while it is open', async () => {
    openConfirmation({
      getTexts: (t: TFunction) => ({
        title: t('deleteConfirmModal.title'),
        message: 'Sure?',
        confirmText: t('deleteConfirmModal.deleteButton'),
      }),
    })
    await screen.findByRole('dialog', { name: 'Delete Voicemail?' })
    await ensureLocaleBundles('es')
    await act(() => appI18n.changeLanguage('es'))
    const dialog = await screen.findByRole('dialog', { name: '¿Eliminar Correo de Voz?' })
    expect(dialog.textContent).toContain('Eliminar')
  })

  it('without a cancel button can be closed with Escape', async () => {
    openConfirmation()
    await expectFocusInside()
    await userEvent.keyboard('{Escape}')
    expect([onCancel, onConfirm].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
    await expectNoQuestion()
  })

  it('stays open after the confirmation if `closeAfterConfirm` is false', async () => {
    openConfirmation({ closeAfterConfirm: false })
    await press('Yes')
    expect(onConfirm).toHaveBeenCalledOnce()
    expect(screen.getByRole('dialog').dataset.state).toBe('open')
    act(() => closeConfirmationDialog())
    await expectNoQuestion()
  })

  it('moves the focus to the given element after the confirmation', async () => {
    const next = document.body.appendChild(document.createElement('button'))
    openConfirmation({ getFocusTargetAfterConfirm: () => next })
    await expectFocusInside()
    await press('Yes')
    await waitFor(() => expect(document.activeElement).toBe(next))
    next.remove()
  })
})

function Page() {
  const { open, number } = useModalState('faxModal')
  return `${open} ${number} ${useIsAnyModalOpen()}`
}

it('opens a dialog by its key, and reports whether any dialog is open', () => {
  const { container } = render(<Page />)
  act(() => setModalState('speedDialModal', { open: true }))
  expect(container.textContent).toBe('false undefined false')
  act(() => {
    setModalState('faxModal', { open: true, number: '555' })
    setModalState('speedDialModal', { open: false })
  })
  expect(container.textContent).toBe('true 555 true')
  act(() => setModalState('faxModal', { open: false }))
  expect(container.textContent).toBe('false undefined false')
  act(() => openConfirmationDialog({ getTexts: () => ({ message: 'Sure?', confirmText: 'Yes' }) }))
  expect(container.textContent).toBe('false undefined true')
  act(() => closeConfirmationDialog())
})
