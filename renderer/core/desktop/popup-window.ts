// Controls the popup window for incoming calls and texts. The shell owns the window. In a browser, nothing happens.
import { useState } from 'react'
import { AppRoute } from '@/core/page/app-route'
import { getCurrentRouteRoot } from '@/core/page/route-root'
import { getShellBridge } from '@/core/platform/platform'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import type { QueuedText } from '../../../bridge/queued-text'
import { isMainWindowFocused } from './popup-call-actions'
import { mergeIntoTextQueue, type PopupMessageThread } from './popup-text-queue'

const popupWindow = {
  showPopupWindow: () => getShellBridge()?.send('show-popup-window'),
  hidePopupWindow: () => getShellBridge()?.send('hide-popup-window'),
  changePopupDimensions,
  getPopupWindowHeight,
  addTextToPopupQueue,
  removeReadTexts: removeReadTextsFromPopup,
  listThreadIdsInPopup,
}

export function usePopupWindow() {
  return popupWindow
}

function changePopupDimensions(width: number, height: number): void {
  getShellBridge()?.send('change-popup-dimensions', { width, height })
}

async function getPopupWindowHeight(): Promise<number | null> {
  try {
    return (await getShellBridge()?.invoke('get-popup-window-height')) ?? null
  } catch (error) {
    console.warn('Failed to get current popup height:', error)
    return null
  }
}

let lastQueueWrite = Promise.resolve()

/** Shows new texts in the popup, unless the user is looking at the texts of the main window. */
async function addTextToPopupQueue(threads: PopupMessageThread[]): Promise<void> {
  const bridge = getShellBridge()
  if (!bridge || threads.length === 0) return
  const pbxId = getCurrentPbxId()
  // Updates run one after the other and read the queue again, so that they don't overwrite each other.
  lastQueueWrite = lastQueueWrite.then(async () => {
    try {
      if (getCurrentRouteRoot() === AppRoute.MESSAGING && (await isMainWindowFocused())) return
      const queue = await bridge.sharedVariables.getValue('MessageQueue')
      // The popup was emptied when the user switched to another PBX.
      if (getCurrentPbxId() !== pbxId) return
      bridge.sharedVariables.setValue('MessageQueue', mergeIntoTextQueue(queue, threads))
      bridge.send('show-popup-window')
    } catch {
      // If the shell doesn't respond, there is no popup to update.
    }
  })
  await lastQueueWrite
}

/** Removes texts from the popup that were read in the main window or on another device. */
export async function removeReadTextsFromPopup(isRead: (text: QueuedText) => boolean): Promise<void> {
  const bridge = getShellBridge()
  if (!bridge) return
  const pbxId = getCurrentPbxId()
  lastQueueWrite = lastQueueWrite.then(async () => {
    try {
      const queue = await bridge.sharedVariables.getValue('MessageQueue')
      // Writing the texts of the previous PBX would show them again.
      if (getCurrentPbxId() !== pbxId) return
      const unread = queue.filter(text => !isRead(text))
      if (unread.length < queue.length) bridge.sharedVariables.setValue('MessageQueue', unread)
    } catch {
      // If the shell doesn't respond, there is no popup to update.
    }
  })
  await lastQueueWrite
}

/** Returns the threads whose texts are in the popup. */
async function listThreadIdsInPopup(): Promise<number[]> {
  const queue = await getShellBridge()
    ?.sharedVariables.getValue('MessageQueue')
    .catch(() => [])
  return (queue ?? []).flatMap(({ id, isExample }) => (isExample ? [] : id))
}

const POPUP_WIDTH = 417
const POPUP_HEIGHT = { minimized: 80, min: 400, default: 739 }

/** Returns whether the popup is shrunk to its header, and a function that shrinks it or restores its height. */
export function usePopupMinimize() {
  const [isMinimized, setIsMinimized] = useState(false)
  const [fullHeight, setFullHeight] = useState(POPUP_HEIGHT.default)
  const toggleMinimize = async () => {
    if (!isMinimized) {
      const height = await getPopupWindowHeight()
      setFullHeight(Math.max(POPUP_HEIGHT.min, height ?? POPUP_HEIGHT.default))
    }
    changePopupDimensions(POPUP_WIDTH, isMinimized ? fullHeight : POPUP_HEIGHT.minimized)
    setIsMinimized(!isMinimized)
  }
  return { isMinimized, toggleMinimize }
}
