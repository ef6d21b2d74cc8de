export interface TimeLimits {
  readonly exchangeMs: number;
  readonly listMs: number;
  readonly writeMs: number;
}

/** Where Google is, where it sends the browser back to, and how long it may take. */
export interface GoogleSurroundings {
  readonly authorizationUrl: string;
  readonly tokenUrl: string;
  readonly apiUrl: string;
  readonly redirectPorts: readonly number[];
  readonly limits: TimeLimits;
}

/** Tried in this order. Each must be registered with the OAuth client at Google. */
const REDIRECT_PORTS = [8888, 8889, 8890, 9999, 3000];

export const GOOGLE: GoogleSurroundings = {
  authorizationUrl: 'https://accounts.google.com/o/oauth2/v2/auth',
  tokenUrl: 'https://oauth2.googleapis.com/token',
  apiUrl: 'https://www.googleapis.com/calendar/v3',
  redirectPorts: REDIRECT_PORTS,
  limits: { exchangeMs: 60_000, listMs: 30_000, writeMs: 15_000 },
};
