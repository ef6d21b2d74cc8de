import { listener, request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { Bounds, WindowDescription } from '../types/system/window';

/** What a page can do with its own window and ask about the others. */
export const windowMembers = {
  minimize: request('window:minimize')<() => boolean>(),
  maximize: request('window:maximize')<() => boolean>(),
  close: request('window:close')<() => boolean>(),
  hide: request('window:hide')<() => boolean>(),
  show: request('window:show')<() => boolean>(),
  focus: request('window:focus')<() => boolean>(),
  toggleAlwaysOnTop: request('window:toggle-always-on-top')<() => boolean>(),
  isAlwaysOnTop: request('window:is-always-on-top')<() => boolean>(),
  toggleDevTools: request('window:toggle-dev-tools')<() => ResultEnvelope<undefined>>(),
  isMaximized: request('window:is-maximized')<() => boolean>(),
  isMinimized: request('window:is-minimized')<() => boolean>(),
  isVisible: request('window:is-visible')<() => boolean>(),
  isFocused: request('window:is-focused')<() => boolean>(),
  getBounds: request('window:get-bounds')<() => Bounds | null>(),
  setBounds: request('window:set-bounds')<(bounds: Bounds) => boolean>(),
  getSize: request('window:get-size')<() => readonly [width: number, height: number] | null>(),
  setSize: request('window:set-size')<(width: number, height: number) => boolean>(),
  fitHeight: request('window:fit-height')<(height: number) => boolean>(),
  getPosition: request('window:get-position')<() => readonly [x: number, y: number] | null>(),
  setPosition: request('window:set-position')<(x: number, y: number) => boolean>(),
  getAllWindows: request('window:get-all')<() => readonly WindowDescription[]>(),
  getWindowById: request('window:get-by-id')<(id: string) => WindowDescription | undefined>(),
  closeWindow: request('window:close-window')<(id: string) => boolean>(),
  windowReady: request('window:ready')<() => boolean>(),
  getInitData: request('window:get-init-data')<() => ResultEnvelope<unknown>>(),
  onWindowCreated: listener('window:created')<{ readonly noteId: number; readonly windowId: string }>(),
  onWindowClosed: listener('window:closed')<{ readonly noteId: number; readonly windowId: string }>(),
  onAlwaysOnTopChanged: listener('window:always-on-top-changed')<boolean>(),
} as const;
