import type { ClipResult, ClipSettings } from '../../../common/types/clip';
import type { DetectedBrowser, IngressStatus, IssuedToken, PairingCode } from '../../../common/types/ingress';

/** What pages need of the web clipper. */
export interface ClipperServices {
  clipService?: ClipContract;
  ingressService?: IngressContract;
  browserExtension?: BrowserExtensionContract;
}

/** Errors carry a code. */
export interface ClipContract {
  clipUrl(
    url: string,
    options: Partial<Omit<ClipSettings, 'defaultTags'>> & {
      readonly kind: 'article' | 'bookmark';
      readonly target: { readonly tags: string | readonly string[] };
      readonly allowDuplicate?: boolean;
      readonly source: 'app' | 'mcp';
    },
  ): Promise<ClipResult>;
}

export interface IngressContract {
  status(): IngressStatus;
  createPairingCode(): PairingCode;
  issueToken(name: string): IssuedToken;
  /** Whether there was such a client. */
  revokeClient(clientId: string): boolean;
}

/** Browsers install no extension by themselves, so the user is guided to its folder. */
export interface BrowserExtensionContract {
  /** Answers the folder that browsers load the extension from. Never fails. */
  prepareExtensionDir(userDataFolder: string, programVersion: string): string;
  detectBrowsers(): readonly InstalledBrowser[];
  openExtensionsPage(browser: InstalledBrowser): Promise<unknown>;
}

export interface InstalledBrowser extends DetectedBrowser {
  /** The program to start. */
  readonly launch: string;
}
