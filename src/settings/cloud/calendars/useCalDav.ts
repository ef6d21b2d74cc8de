import { useCallback, useEffect, useRef, useState } from 'react';
import { Errands } from '../../../../common/Errands';
import type { CalDAVCalendar, CalDAVConfig } from '../../../../common/types/todos/calendar';
import { invokeChannel } from '../../../api/bridge';
import { notifyFailure } from '../../../ui/notify/notify';
import { useDelayedSave } from '../../shared/form/useDelayedSave';
import { isCalDavComplete, returnInBackground, switchOffOtherWays } from '../overview/toggleSyncRow';
import { usePanelMessage } from '../usePanelMessage';
import { expectNoErrors } from './expectNoErrors';
import { useLastFailure } from './useLastFailure';

const SAVE_DELAY_MS = 600;

const CALDAV_DEFAULT_CONFIG: CalDAVConfig = {
  enabled: false,
  serverUrl: '',
  username: '',
  password: '',
  calendarUrl: '',
  syncInterval: '30',
  syncDirection: 'bidirectional',
};

/** The CalDAV page: its form, which saves itself, and its two actions. */
export function useCalDav() {
  const { message, tell, clear, attempt } = usePanelMessage();
  useLastFailure('caldav', attempt);
  const { config, change, saveNow, lastSync, loadStatus } = useCalDavForm(attempt);
  const [calendars, setCalendars] = useState<readonly CalDAVCalendar[]>([]);
  const [testing, setTesting] = useState(false);
  const [syncing, setSyncing] = useState(false);

  const test = async () => {
    if (!config.serverUrl || !config.username || !config.password) {
      return tell('error', '请填写服务器地址、用户名和密码');
    }
    setTesting(true);
    clear();
    await attempt(async () => {
      const found = (await invokeChannel('caldav:test-connection', config)).calendars;
      setCalendars(found);
      tell('success', `连接成功！找到 ${found.length} 个日历`);
    });
    setTesting(false);
  };

  const syncNow = async () => {
    setSyncing(true);
    clear();
    await attempt(async () => {
      // The core syncs with what is stored, and the calendar may have been chosen a moment ago.
      if (!(await saveNow())) return;
      const result = await invokeChannel('caldav:sync');
      expectNoErrors(result);
      tell('success', `同步完成！上传: ${result.localToRemote}, 下载: ${result.remoteToLocal}`);
      await loadStatus();
    });
    setSyncing(false);
  };

  return { config, change, lastSync, calendars, message, clear, testing, test, syncing, syncNow };
}

function useCalDavForm(attempt: (work: () => Promise<unknown>) => Promise<string | undefined>) {
  const [config, setConfig] = useState(CALDAV_DEFAULT_CONFIG);
  const [lastSync, setLastSync] = useState<string | null>(null);
  /** What the core holds or is being sent. Without it nothing is saved: the defaults would replace the account. */
  const snapshot = useRef<string>(undefined);
  /** One after the other: the core must not sync while the other ways are still being switched off. */
  const [saves] = useState(() => new Errands());
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const loadStatus = useCallback(
    async () => setLastSync((await invokeChannel('caldav:get-status')).lastSync),
    [],
  );
  useEffect(() => {
    void attempt(async () => {
      const stored = { ...CALDAV_DEFAULT_CONFIG, ...(await invokeChannel('caldav:get-config')) };
      snapshot.current = JSON.stringify(stored);
      setConfig(stored);
    });
    void attempt(loadStatus);
  }, [attempt, loadStatus]);

  const save = (edited: CalDAVConfig) => saves.run(() => send(edited));
  /** Answers whether the calendar is as it was entered, and not off because its server refused it. */
  const send = async (edited: CalDAVConfig): Promise<boolean> => {
    const before = snapshot.current;
    const sent = JSON.stringify(edited);
    if (before === undefined || before === sent) return true;
    const isNewWay = isOn(edited) && !isOn(JSON.parse(before));
    if (isNewWay && !(await makeWay(edited))) return false;
    snapshot.current = sent;
    try {
      if (isOn(edited) && !isNewWay) await switchOffOtherWays('caldav');
      await invokeChannel('caldav:save-config', edited);
      if (!isOn(edited)) returnInBackground();
    } catch (error) {
      if (snapshot.current === sent) snapshot.current = before;
      throw error;
    }
    await loadStatus();
    return true;
  };
  /**
   * The todos go their former way until the new one works. What was entered is stored before, as the answer can take long.
   * A refusal is told where the user is by then, and settles the switch: sent again on leaving, it would come on unseen, or hold
   * up the window.
   */
  const makeWay = async (edited: CalDAVConfig): Promise<boolean> => {
    const waiting = { ...edited, enabled: false };
    await invokeChannel('caldav:save-config', waiting);
    snapshot.current = JSON.stringify(waiting);
    const refusal = await attempt(async () => {
      await invokeChannel('caldav:test-connection', edited);
      await switchOffOtherWays('caldav');
    });
    if (refusal && isGone.current) notifyFailure(new Error(refusal), '日历同步没有启用');
    // What has been entered meanwhile is asked about anew.
    if (refusal) setConfig((last) => (last === edited ? waiting : last));
    return !refusal;
  };
  const delayed = useDelayedSave((edited: CalDAVConfig) => attempt(() => save(edited)), SAVE_DELAY_MS);

  const change = (changes: Partial<CalDAVConfig>) => {
    const edited = { ...config, ...changes };
    setConfig(edited);
    if (snapshot.current !== undefined) delayed.schedule(edited);
  };
  const saveNow = () => {
    delayed.cancel();
    return save(config);
  };
  return { config, change, saveNow, lastSync, loadStatus };
}

function isOn(config: CalDAVConfig): boolean {
  return config.enabled && isCalDavComplete(config);
}
