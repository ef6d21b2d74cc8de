import type { ClipSettings } from './clip';

/** Six digits that connect a browser extension, once and for a few minutes. */
export interface PairingCode {
  readonly code: string;
  readonly expiresAt: number;
}

/** A program that may hand in clips. Times are milliseconds since the epoch. */
export interface IngressClient {
  readonly id: string;
  readonly name: string;
  readonly createdAt: number;
  readonly lastUsedAt: number | null;
}

/** The local server that takes in clips. */
export interface IngressStatus {
  readonly running: boolean;
  readonly port: number | null;
  /** The code that is still valid. */
  readonly pairing: PairingCode | null;
  readonly clients: readonly IngressClient[];
}

export interface ClipperStatus extends IngressStatus {
  /** The folder from which browsers load the extension. */
  readonly extensionDir: string;
  readonly pluginEnabled: boolean;
  readonly settings: ClipSettings;
}

/** The token is shown this once; only its hash is kept. */
export interface IssuedToken {
  readonly token: string;
  readonly clientId: string;
}

export interface DetectedBrowser {
  readonly id: string;
  readonly name: string;
  /** The browser's own page for extensions. */
  readonly url: string;
}
