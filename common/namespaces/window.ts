import { ask, listener } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { Bounds, WindowDescription } from '../types/system/window';

/** What a page can do with its own window and ask about the others. */
export const windowMembers = {
  minimize: ask('window:minimize')<() => boolean>(),
  maximize: ask('window:maximize')<() => boolean>(),
  close: ask('window:close')<() => boolean>(),
  hide: ask('window:hide')<() => boolean>(),
  show: ask('window:show')<() => boolean>(),
  focus: ask('window:focus')<() => boolean>(),
  toggleAlwaysOnTop: ask('window:toggle-always-on-top')<() => boolean>(),
  isAlwaysOnTop: ask('window:is-always-on-top')<() => boolean>(),
  toggleDevTools: ask('window:toggle-dev-tools')<() => ResultEnvelope<undefined>>(),
  isMaximized: ask('window:is-maximized')<() => boolean>(),
  isMinimized: ask('window:is-minimized')<() => boolean>(),
  isVisible: ask('window:is-visible')<() => boolean>(),
  isFocused: ask('window:is-focused')<() => boolean>(),
  getBounds: ask('window:get-bounds')<() => Bounds | null>(),
  setBounds: ask('window:set-bounds')<(bounds: Bounds) => boolean>(),
  getSize: ask('window:get-size')<() => readonly [width: number, height: number] | null>(),
  setSize: ask('window:set-size')<(width: number, height: number) => boolean>(),
  fitHeight: ask('window:fit-height')<(height: number) => boolean>(),
  getPosition: ask('window:get-position')<() => readonly [x: number, y: number] | null>(),
  setPosition: ask('window:set-position')<(x: number, y: number) => boolean>(),
  getAllWindows: ask('window:get-all')<() => readonly WindowDescription[]>(),
  getWindowById: ask('window:get-by-id')<(id: string) => WindowDescription | undefined>(),
  closeWindow: ask('window:close-window')<(id: string) => boolean>(),
  windowReady: ask('window:ready')<() => boolean>(),
  getInitData: ask('window:get-init-data')<() => ResultEnvelope<unknown>>(),
  onWindowCreated: listener('window:created')<{ readonly noteId: number; readonly windowId: string }>(),
  onWindowClosed: listener('window:closed')<{ readonly noteId: number; readonly windowId: string }>(),
  onAlwaysOnTopChanged: listener('window:always-on-top-changed')<boolean>(),
  /** The window is still there, but the user has closed or hidden it. */
  onPutAway: listener('window:put-away')<undefined>(),
} as const;
