/** What the code for the phone can carry: the sync account and the settings of the assistant and of speech. */
export type ConnectPart = 'sync' | 'ai' | 'stt';

export interface ConnectOptions {
  readonly sync:
    | { readonly available: true; readonly username: string; readonly baseUrl: string }
    | UnavailablePart;
  readonly ai: { readonly available: true; readonly label: string } | UnavailablePart;
  readonly stt: { readonly available: true; readonly label: string } | UnavailablePart;
}

interface UnavailablePart {
  readonly available: false;
  readonly reason: string;
}

/** The account goes along unless it is declined, the others only when they are asked for. */
export type ConnectChoice = Partial<Readonly<Record<ConnectPart, boolean>>>;

export interface ConnectQr {
  /** A picture as a data URL; null when nothing could be carried. */
  readonly qr: string | null;
  readonly included: readonly ConnectPart[];
  /** The reason for each part that was asked for and left out. */
  readonly skipped: Partial<Readonly<Record<ConnectPart, string>>>;
}

export interface PhoneDownloadQr {
  readonly qr: string;
  readonly url: string;
}
