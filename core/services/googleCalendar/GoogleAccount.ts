import { Errands } from '../../../common/Errands';
import { errorMessage } from '../../../common/errorMessage';
import { withTimeout } from '../../../common/withTimeout';
import type { SettingDAO } from '../../dao/SettingDAO';
import { getShell } from '../../shell';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import { UnreachableError } from '../calendars/fetchFromCalendar';
import { CalendarApi } from './CalendarApi';
import { forgetAuthorization, hasUnreadableToken, readTokens, writeTokens } from './config';
import { LoopbackServer } from './LoopbackServer';
import { MESSAGES } from './messages';
import { OAuthClient, readClientCredentials, type Tokens } from './OAuthClient';
import type { GoogleSurroundings } from './surroundings';

/** The user's permission to use their calendars: how it is asked for, kept and given up. */
export class GoogleAccount {
  private readonly credentials = readClientCredentials();
  private oauth2Client?: OAuthClient;
  private calendar?: CalendarApi;
  private readonly starts = new Errands();
  /** Of the latest authorization. */
  private authServer?: LoopbackServer;

  constructor(
    private readonly settings: SettingDAO,
    private readonly google: GoogleSurroundings,
  ) {}

  /** Sends the user to the browser, and waits for as long as they take. */
  async authorizeInBrowser(): Promise<void> {
    const server = new LoopbackServer();
    const port = await this.listenInsteadOfLast(server);
    const oauth = new OAuthClient(this.google, this.credentials, port);
    this.oauth2Client = oauth;
    console.log(`[GoogleCalendar] OAuth 服务器已启动, 端口: ${port}`);
    // The system's own error would bring the address into the log.
    getShell()
      .system.openExternal(oauth.authorizationUrl(server.state))
      .catch(() => server.end(new Error(MESSAGES.noBrowser)));

    const code = await server.code;
    console.log('[GoogleCalendar] 已收到授权码, 正在换取 token');
    try {
      const { exchangeMs } = this.google.limits;
      this.adopt(oauth, await withTimeout(oauth.exchange(code), exchangeMs, MESSAGES.exchangeTimeOut));
    } catch (error) {
      console.error('[GoogleCalendar] 换取 token 失败:', error);
      throw error instanceof UnreachableError ? new Error(MESSAGES.unreachable) : error;
    }
  }

  /** With a code that the user has brought back by hand. `finish` is what else belongs to an authorization. */
  async authorizeWithCode<Result>(code: string, finish: () => Promise<Result>): Promise<Result> {
    const oauth = this.oauth2Client;
    if (!oauth) throw new Error('OAuth 客户端未初始化');
    try {
      this.adopt(oauth, await oauth.exchange(code));
      return await finish();
    } catch (error) {
      throw new Error(`授权失败: ${errorMessage(error)}`);
    }
  }

  /** Takes up the stored tokens. False when there are none. */
  initializeAuth(): boolean {
    try {
      const tokens = readTokens(this.settings);
      if (!tokens) {
        console.log('[GoogleCalendar] 未找到已保存的 token');
        return false;
      }
      this.oauth2Client = new OAuthClient(this.google, this.credentials);
      this.calendar = new CalendarApi(this.google.apiUrl, this.oauth2Client, tokens);
      return true;
    } catch (error) {
      console.error('[GoogleCalendar] 恢复授权失败:', error);
      return false;
    }
  }

  requireApi(): CalendarApi {
    if (!this.calendar) this.initializeAuth();
    if (!this.calendar) {
      throw new Error(hasUnreadableToken(this.settings) ? UNREADABLE_SECRET : MESSAGES.notAuthorized);
    }
    return this.calendar;
  }

  /** Google isn't told. */
  forget(): void {
    forgetAuthorization(this.settings);
    this.oauth2Client = undefined;
    this.calendar = undefined;
  }

  /** One after the other, also on a double click: the earlier server must have given its port back. */
  private listenInsteadOfLast(server: LoopbackServer): Promise<number> {
    return this.starts.run(() => {
      this.authServer?.end(new Error(MESSAGES.superseded));
      this.authServer = server;
      return server.listen(this.google.redirectPorts);
    });
  }

  private adopt(oauth: OAuthClient, tokens: Tokens): void {
    writeTokens(this.settings, tokens);
    // Read back, for the earlier refresh token still holds when no new one came.
    this.calendar = new CalendarApi(this.google.apiUrl, oauth, readTokens(this.settings) ?? tokens);
  }
}
