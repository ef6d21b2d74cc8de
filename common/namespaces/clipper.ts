import { ask, listener, request } from '../bridgeMembers';
import type {
  ClipOptions,
  ClippedEvent,
  ClipResult,
  ClipSettings,
  ClipSettingsPatch,
} from '../types/plugins/clip';
import type { ClipperStatus, DetectedBrowser, IssuedToken, PairingCode } from '../types/plugins/ingress';
import type { ResultEnvelope } from '../types/result';

/** Clipping web pages, in the program and from a browser. Every failure carries a code. */
export const clipperMembers = {
  status: ask('clipper:status')<() => ResultEnvelope<ClipperStatus>>(),
  createPairingCode: request('clipper:create-pairing-code')<() => ResultEnvelope<PairingCode>>(),
  /** False when there was no such client. */
  revokeClient: request('clipper:revoke-client')<(clientId: string) => ResultEnvelope<boolean>>(),
  issueToken:
    request('clipper:issue-token')<
      (name?: string) => ResultEnvelope<IssuedToken & { readonly port: number }>
    >(),
  saveSettings:
    request('clipper:save-settings')<(patch: ClipSettingsPatch) => ResultEnvelope<ClipSettings>>(),
  clipUrl: request('clipper:clip-url')<(url: string, options?: ClipOptions) => ResultEnvelope<ClipResult>>(),
  /** Answers the path of the folder. */
  openExtensionFolder: ask('clipper:open-extension-folder')<() => ResultEnvelope<string>>(),
  listBrowsers: ask('clipper:list-browsers')<() => ResultEnvelope<readonly DetectedBrowser[]>>(),
  /** Opens the browser's page for extensions; the folder to load waits on the clipboard. */
  openBrowserExtensions: ask('clipper:open-browser-extensions')<
    (browserId: string) => ResultEnvelope<{ readonly url: string; readonly extensionDir: string }>
  >(),
  copyExtensionPath: request('clipper:copy-extension-path')<() => ResultEnvelope<string>>(),
  onClipped: listener('clipper:clipped')<ClippedEvent>(),
} as const;
