import { useCallback, useEffect, useRef, useState } from 'react';
import type { GoogleCalendarConfig, GoogleCalendarEntry } from '../../../../common/types/todos/calendar';
import { askChannel, invokeChannel } from '../../../api/bridge';
import { translate } from '../../../i18n/translate';
import { isGoogleComplete, returnInBackground, switchOffOtherWays } from '../overview/toggleSyncRow';
import { usePanelMessage } from '../usePanelMessage';
import { expectNoErrors } from './expectNoErrors';
import { useLastFailure } from './useLastFailure';

const NOT_CONNECTED = { enabled: false, connected: false, calendarId: '' };
const DEFAULT_CONFIG: GoogleCalendarConfig = {
  ...NOT_CONNECTED,
  syncInterval: '30',
  syncDirection: 'bidirectional',
};

const INVALID_REQUEST = [
  '授权请求无效。这通常是因为：',
  '',
  '1. 重定向 URI 未在 Google Cloud Console 中配置',
  '2. 客户端 ID 或密钥配置错误',
  '3. 网络连接问题',
  '',
  '请查看文档 docs/GOOGLE_CALENDAR_OAUTH_SETUP.md 了解详细配置步骤。',
  '',
  '或者按 Ctrl+Shift+I 打开开发者工具查看详细日志。',
].join('\n');

export function useGoogleCalendar() {
  const { message, tell, clear, attempt } = usePanelMessage();
  useLastFailure('google-calendar', attempt);
  const [config, setConfig] = useState(DEFAULT_CONFIG);
  const [calendars, setCalendars] = useState<readonly GoogleCalendarEntry[]>([]);
  const [authorizing, setAuthorizing] = useState(false);
  const [syncing, setSyncing] = useState(false);
  /** One after the other, or a switch that is quickly turned off again could end up on. */
  const lastSave = useRef<Promise<unknown>>(Promise.resolve());

  const loadCalendars = useCallback(async () => {
    const answer = await askChannel('google-calendar:list-calendars');
    if (answer.success) return setCalendars(answer.data?.calendars ?? []);
    // The core has given up an authorization that ran out, and the user is to see where to grant a new one.
    const { connected } = await invokeChannel('google-calendar:get-config');
    if (!connected) setConfig((last) => ({ ...last, enabled: false, connected }));
    throw new Error(answer.error);
  }, []);
  useEffect(() => {
    void attempt(async () => {
      const stored = await invokeChannel('google-calendar:get-config');
      setConfig(stored);
      if (stored.connected) await loadCalendars();
    });
  }, [attempt, loadCalendars]);

  const save = (changes: Partial<GoogleCalendarConfig>) => {
    const edited = { ...config, ...changes };
    setConfig(edited);
    const send = async () => {
      if (isOn(edited)) {
        const isOnAlready = isOn(await invokeChannel('google-calendar:get-config'));
        await (isOnAlready ? switchOffOtherWays('google-calendar') : makeWay(edited));
      }
      await invokeChannel('google-calendar:save-config', edited);
      if (!isOn(edited)) returnInBackground();
    };
    lastSave.current = lastSave.current.then(() => attempt(send));
  };
  /** The todos go their former way until the new one works. What was chosen is stored before, as the answer can take long. */
  const makeWay = async (edited: GoogleCalendarConfig) => {
    clear();
    await invokeChannel('google-calendar:save-config', { ...edited, enabled: false });
    try {
      await loadCalendars();
      await switchOffOtherWays('google-calendar');
    } catch (error) {
      setConfig((last) => ({ ...last, enabled: false }));
      throw error;
    }
  };

  const connect = async () => {
    setAuthorizing(true);
    tell('info', translate('googleCalendar.startAuthInfo'));
    await attempt(async () => {
      const found = await authorize();
      // Read anew: the user may have taken long, and after a failed load the defaults must not be saved.
      setConfig({ ...(await invokeChannel('google-calendar:get-config')), connected: true });
      setCalendars(found);
      tell('success', translate('googleCalendar.authSuccess', { count: found.length }));
    });
    setAuthorizing(false);
  };

  const disconnect = () =>
    attempt(async () => {
      await invokeChannel('google-calendar:disconnect');
      setConfig((last) => ({ ...last, ...NOT_CONNECTED }));
      setCalendars([]);
      returnInBackground();
      tell('success', translate('googleCalendar.disconnectSuccess'));
    });

  const syncNow = async () => {
    setSyncing(true);
    clear();
    await attempt(async () => {
      // The core syncs with what is stored.
      await lastSave.current;
      const result = await invokeChannel('google-calendar:sync');
      expectNoErrors(result);
      const { localToRemote: up, remoteToLocal: down } = result;
      tell('success', translate('googleCalendar.syncComplete', { up, down }));
    });
    setSyncing(false);
  };

  return { config, calendars, message, clear, save, authorizing, connect, disconnect, syncing, syncNow };
}

function isOn(config: GoogleCalendarConfig): boolean {
  return config.enabled && isGoogleComplete(config);
}

/** Takes as long as the user does in the browser. */
async function authorize(): Promise<readonly GoogleCalendarEntry[]> {
  const answer = await askChannel('google-calendar:start-auth');
  if (answer.success) return answer.data?.calendars ?? [];
  console.error('[GoogleCalendar] 授权失败:', answer.error);
  throw new Error(/invalid/i.test(answer.error) ? INVALID_REQUEST : answer.error || '授权失败');
}
