/*
 * Puts each kind of dialog behind a button, so that it can be opened from a page of samples. Most
 * samples go through one wrapper that holds the open flag and passes it, with a closing callback,
 * to a render function, which spreads both onto the dialog. The ConfirmModal samples work
 * otherwise: they call openConfirmationDialog with their texts and callbacks, and keep no open
 * flag here. A separate component adds a timed loading phase to a confirmation.
 */
import { type ReactNode, useState } from 'react'
import { VantriButton } from '@/ui/button/vantri-button'
import { CenteredModal } from '@/ui/dialog/centered-modal'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { Modal } from '@/ui/dialog/modal'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { UnsavedChangesDialog } from '@/ui/dialog/unsaved-changes-dialog'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import type { SamplesByComponent } from '../samples'

/**
 * The children are a function and not elements, because the dialog needs the open flag and the
 * closer that live inside the wrapper.
 */
interface DialogSampleProps {
  label: string
  children: (dialog: { open: boolean; onClose: () => void }) => ReactNode
}

/**
 * Calls the render function on every render, even while closed. The dialog therefore stays mounted
 * and is told open={false}, which lets it play its own closing, and state inside a component such
 * as SlowDeletion outlives a close.
 */
function DialogSample({ label, children }: DialogSampleProps) {
  // Each use has its own flag, so nested samples open and close level by level.
  const [open, setOpen] = useState(false)
  return (
    <>
      <VantriButton onClick={() => setOpen(true)}>{label}</VantriButton>
      {children({ open, onClose: () => setOpen(false) })}
    </>
  )
}

/**
 * An element is only a description, so this footer and the field and form below can be used in
 * several dialogs, and each place gets its own instance. The button has no handler: pressing Save
 * leaves the dialog open.
 */
const footer = <VantriButton>Save</VantriButton>
/**
 * The lot's text serves as value and as content, so the names must differ from each other.
 */
const parkingLots = ['Parking 1', 'Parking 2', 'Parking 3'].map(lot => ({ value: lot, content: lot }))
const field = <VantriInput aria-label="Label" placeholder="Parking 1" />
const form = (
  <>
    <Dropdown aria-label="Parking Spot" items={parkingLots} selectedIndex={0} />
    <br />
    {field}
  </>
)
/**
 * The trailing space keeps the repeated sentences apart. Each copy has 79 characters, so 40 of
 * them make 3,160, enough to see how a large dialog deals with more text than fits a small window.
 */
const longText = 'The call list loads faster, and a voicemail can be moved to another extension. '.repeat(40)

/**
 * Most entries spread the dialog object first, so props written after it win. In the sample that
 * cannot be left, closeDisabled is set on the dialog, yet its footer button calls onClose directly
 * and so still closes it. In the nested sample each level's DialogSample sits inside the dialog
 * above it and depends on that dialog's content being mounted. The unsaved changes sample builds a
 * blocker by hand from the open flag: reset and proceed both just close, so no navigation happens.
 */
export const samples: SamplesByComponent = {
  ModalDialog: {
    'app look': (
      <DialogSample label="Add a spot">
        {dialog => (
          <ModalDialog {...dialog} title="Add Parking Spot" footer={footer}>
            {form}
          </ModalDialog>
        )}
      </DialogSample>
    ),
    'kit look': (
      <DialogSample label="Edit the room">
        {dialog => (
          <Modal {...dialog} title="Room 12" description="First floor" footer={footer}>
            {field}
          </Modal>
        )}
      </DialogSample>
    ),
    'report look': (
      <DialogSample label="Choose a range">
        {dialog => (
          <ModalDialog {...dialog} appearance="report" title="Select Date Range" footer={footer}>
            {field}
          </ModalDialog>
        )}
      </DialogSample>
    ),
    'without a title': (
      <DialogSample label="Look closer">
        {dialog => (
          <ModalDialog {...dialog} ariaLabel="Image preview" size="sm">
            An image
          </ModalDialog>
        )}
      </DialogSample>
    ),
    'long text': (
      <DialogSample label="Read the notes">
        {dialog => (
          <ModalDialog {...dialog} title="Release notes" size="lg" footer={footer}>
            {longText}
          </ModalDialog>
        )}
      </DialogSample>
    ),
    'cannot be left': (
      <DialogSample label="Renew">
        {dialog => (
          <ModalDialog
            {...dialog}
            title="Session expired"
            closeDisabled
            footer={<VantriButton onClick={dialog.onClose}>Sign in again</VantriButton>}
          >
            Sign in again to continue.
          </ModalDialog>
        )}
      </DialogSample>
    ),
    'three levels deep': (
      <DialogSample label="First level">
        {first => (
          <ModalDialog {...first} title="First" size="lg">
            <DialogSample label="Second level">
              {second => (
                <ModalDialog {...second} title="Second">
                  <DialogSample label="Third level">
                    {third => (
                      <ModalDialog {...third} title="Third" size="sm">
                        {form}
                      </ModalDialog>
                    )}
                  </DialogSample>
                </ModalDialog>
              )}
            </DialogSample>
          </ModalDialog>
        )}
      </DialogSample>
    ),
  },
  CenteredModal: {
    open: (
      <DialogSample label="Expand the call">
        {dialog => (
          <CenteredModal {...dialog} ariaLabel="Call details">
            <VantriButton onClick={dialog.onClose}>Shrink</VantriButton>
          </CenteredModal>
        )}
      </DialogSample>
    ),
  },
  ConfirmDialog: {
    plain: (
      <DialogSample label="Rebuild">
        {dialog => (
          <ConfirmDialog
            {...dialog}
            title="Rebuild the device?"
            message="It restarts, and calls on it end."
            cancelLabel="Cancel"
            confirmLabel="Rebuild"
            onConfirm={dialog.onClose}
          />
        )}
      </DialogSample>
    ),
    destructive: (
      <DialogSample label="Delete">
        {dialog => (
          <ConfirmDialog
            {...dialog}
            title="Delete playlist?"
            message="Delete “Waiting”? This cannot be undone."
            cancelLabel="Cancel"
            confirmLabel="Delete it"
            isDestructive
            onConfirm={dialog.onClose}
          />
        )}
      </DialogSample>
    ),
    loading: (
      <DialogSample label="Delete slowly">
        {({ open, onClose }) => <SlowDeletion open={open} onClose={onClose} />}
      </DialogSample>
    ),
    'unsaved changes': (
      <DialogSample label="Leave the page">
        {({ open, onClose }) => (
          <UnsavedChangesDialog
            blocker={{ state: open ? 'blocked' : 'unblocked', reset: onClose, proceed: onClose }}
          />
        )}
      </DialogSample>
    ),
  },
  ConfirmModal: {
    'with a checkbox to skip it': (
      <>
        <VantriButton
          onClick={() =>
            openConfirmationDialog({
              // The texts are handed over as a function, so they are read when it is called and
              // not when this object is built. No onConfirm is given, so Switch runs no code of
              // this sample. The ConfirmModal rendered beside the button belongs to this sample;
              // the next one renders none and only makes the call.
              getTexts: () => ({
                message: 'The page reloads with the other PBX.',
                confirmText: 'Switch',
                cancelText: 'Stay',
              }),
              dontShowAgainKey: 'kit',
            })
          }
        >
          Switch PBX
        </VantriButton>
        <ConfirmModal />
      </>
    ),
    'a question after a question': (
      <VantriButton
        onClick={() =>
          openConfirmationDialog({
            // Leaves out the title and the cancel text, unlike the follow-up question, so the two
            // also differ in which texts are supplied.
            getTexts: () => ({
              message: 'All rooms become dirty.',
              confirmText: 'Reset',
            }),
            // Asks the second question from within the answer to the first. The dialog has to cope
            // with a new request arriving while it finishes the old one: clearing its state after
            // this callback would wipe the second question.
            onConfirm: () =>
              openConfirmationDialog({
                // Only this second step is marked destructive; the flag belongs to a single
                // request and is not carried over from the first.
                getTexts: () => ({
                  title: 'And their notes?',
                  message: 'They are lost for good.',
                  confirmText: 'Delete the notes',
                  cancelText: 'Keep them',
                }),
                isDestructive: true,
              }),
          })
        }
      >
        Reset the rooms
      </VantriButton>
    ),
  },
}

/**
 * Takes the open flag from outside but keeps the loading flag itself, since only the deletion
 * knows how long it runs. As a function declaration it is hoisted, so the samples above can refer
 * to it.
 */
function SlowDeletion({ open, onClose }: { open: boolean; onClose: () => void }) {
  const [isLoading, setIsLoading] = useState(false)
  // Nothing is deleted; a timer of 2,000 ms stands for the request. The dialog stays open
  // meanwhile, because onClose is called only when the timer fires.
  const remove = () => {
    setIsLoading(true)
    setTimeout(() => {
      // Loading must be reset as well as the dialog closed: this component stays mounted after a
      // close, so a leftover true would show the spinner state at the next opening.
      setIsLoading(false)
      onClose()
    }, 2_000)
  }
  return (
    <ConfirmDialog
      open={open}
      onClose={onClose}
      title="Delete clip?"
      message="This takes two seconds."
      cancelLabel="Cancel"
      confirmLabel="Delete clip"
      isDestructive
      isLoading={isLoading}
      onConfirm={remove}
    />
  )
}
