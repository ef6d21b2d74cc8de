/*
 * Builds the address where the user grants access to the calendar, and trades what comes of it for
 * tokens at Google's token endpoint. The code that comes back goes through exchange once; after
 * that renew gets fresh access tokens with the refresh token. Both share one request, which adds
 * the client's credentials and checks the answer. The client keeps no tokens, so storing them is
 * up to the caller.
 */
import { askGoogle, GoogleError, hasStatus, textOf } from './askGoogle';
import { MESSAGES } from './messages';
import type { GoogleSurroundings } from './surroundings';

interface ClientCredentials {
  readonly clientId: string;
  readonly clientSecret: string;
}

export interface Tokens {
  readonly accessToken: string;
  readonly refreshToken?: string;
  /** In milliseconds since the epoch. */
  readonly expiryDate?: number;
}

const SCOPES = [
  'https://www.googleapis.com/auth/calendar',
  'https://www.googleapis.com/auth/calendar.events',
];

export function readClientCredentials(): ClientCredentials {
  const { GOOGLE_CLIENT_ID: clientId = '', GOOGLE_CLIENT_SECRET: clientSecret = '' } = process.env;
  return { clientId, clientSecret };
}

/** Said when a client is needed, not at every start: most people never connect a Google account. */
function warnOfMissing({ clientId, clientSecret }: ClientCredentials): void {
  if (clientId && clientSecret) return;
  console.warn('[GoogleCalendar] 警告: OAuth 凭据未配置');
  console.warn('[GoogleCalendar] 请在 .env 文件中设置 GOOGLE_CLIENT_ID 和 GOOGLE_CLIENT_SECRET');
  console.warn('[GoogleCalendar] 或在打包前设置环境变量');
}

/** The authorization code flow of OAuth 2.0, for one redirect port. */
export class OAuthClient {
  private readonly redirectUri: string;

  constructor(
    private readonly google: GoogleSurroundings,
    private readonly credentials: ClientCredentials,
    port = google.redirectPorts[0],
  ) {
    warnOfMissing(credentials);
    // Google compares the address sent with the code to the one the code was asked for, so
    // authorizationUrl and exchange must use the same one, port included.
    this.redirectUri = `http://localhost:${port}/oauth2callback`;
  }

  /**
   * Google gives a refresh token only for offline access, and the forced consent brings one again
   * for a user who has agreed before.
   */
  authorizationUrl(state: string): string {
    const query = new URLSearchParams({
      client_id: this.credentials.clientId,
      redirect_uri: this.redirectUri,
      response_type: 'code',
      access_type: 'offline',
      prompt: 'consent',
      scope: SCOPES.join(' '),
      state,
    });
    return `${this.google.authorizationUrl}?${query}`;
  }

  exchange(code: string): Promise<Tokens> {
    return this.askForTokens({ grant_type: 'authorization_code', code, redirect_uri: this.redirectUri });
  }

  async renew(refreshToken: string): Promise<Tokens> {
    try {
      const tokens = await this.askForTokens({ grant_type: 'refresh_token', refresh_token: refreshToken });
      // Google usually leaves the refresh token out of a renewal. The one just used then goes
      // along, so the result is complete.
      return { ...tokens, refreshToken: tokens.refreshToken ?? refreshToken };
    } catch (error) {
      // This is how a withdrawn authorization shows once the access token has run out.
      const isWithdrawn = hasStatus(error, 400) && error.body.includes('invalid_grant');
      // Callers see a withdrawn grant as a 401 instead of a 400; every other failure passes
      // unchanged.
      throw isWithdrawn ? new GoogleError(MESSAGES.expired, 401, error.body) : error;
    }
  }

  /**
   * The expiry is counted from now: an expires_in of 3600 seconds gives a time 3,600,000 ms ahead,
   * and without a number it stays undefined.
   */
  private async askForTokens(grant: Readonly<Record<string, string>>): Promise<Tokens> {
    const { clientId, clientSecret } = this.credentials;
    const answer = await askGoogle(this.google.tokenUrl, {
      method: 'POST',
      headers: { 'content-type': 'application/x-www-form-urlencoded' },
      body: String(new URLSearchParams({ ...grant, client_id: clientId, client_secret: clientSecret })),
    });
    const accessToken = textOf(answer.access_token);
    if (!accessToken) throw new Error('Google 的响应中没有访问令牌');
    return {
      accessToken,
      refreshToken: textOf(answer.refresh_token),
      expiryDate: typeof answer.expires_in === 'number' ? Date.now() + answer.expires_in * 1000 : undefined,
    };
  }
}
