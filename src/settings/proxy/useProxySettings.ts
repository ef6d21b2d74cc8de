import { useEffect, useRef, useState } from 'react';
import { shallow } from 'zustand/shallow';
import { errorMessage } from '../../../common/errorMessage';
import type { ProxyConfig } from '../../../common/types/system/proxy';
import { translate } from '../../i18n/translate';
import { useError } from '../../ui/notify/useError';
import { debugLogger } from '../../utils/debugLogger';
import { useDelayedSave } from '../shared/form/useDelayedSave';
import { useSettingsPage } from '../shared/useSettingsPage';

export const PROXY_DEFAULTS: ProxyConfig = {
  enabled: false,
  protocol: 'http',
  host: '127.0.0.1',
  port: '7890',
};

const SAVE_DELAY_MS = 500;
const LOAD_FAILED = '加载代理配置失败';

/** The proxy as it is being edited. Changes save themselves, but only once the stored one has been read. */
export function useProxySettings() {
  const { showSnackbar } = useSettingsPage();
  const { showError } = useError();
  const [config, setConfig] = useState(PROXY_DEFAULTS);
  /** What the core holds, or is about to. Nothing until the load has succeeded. */
  const stored = useRef<ProxyConfig>(undefined);
  const edited = useRef(PROXY_DEFAULTS);
  const hasLoadFailed = useRef(false);

  useEffect(() => {
    let isShown = true;
    readStoredProxy().then(
      (loaded) => {
        if (!isShown) return;
        stored.current = loaded;
        edited.current = loaded;
        setConfig(loaded);
      },
      (error) => {
        hasLoadFailed.current = true;
        showError(error, LOAD_FAILED);
      },
    );
    return () => {
      isShown = false;
    };
  }, [showError]);

  const delayed = useDelayedSave<void>(async () => {
    const before = stored.current;
    if (!before || shallow(edited.current, before)) return undefined;
    // Others may have changed the remaining fields since they were read.
    const changes = findChanges(before, edited.current);
    // Already now: a change back while this is on its way has to be saved too.
    stored.current = edited.current;
    const failure = await saveProxy(changes);
    if (!failure) return undefined;
    stored.current = takeBack(changes, before, stored.current);
    showSnackbar(failure, 'error');
    return failure;
  }, SAVE_DELAY_MS);

  const change = (changes: Partial<ProxyConfig>) => {
    edited.current = { ...edited.current, ...changes };
    setConfig(edited.current);
    if (!stored.current && hasLoadFailed.current) showSnackbar(LOAD_FAILED, 'error');
    if (!stored.current || shallow(edited.current, stored.current)) delayed.cancel();
    else delayed.schedule();
  };
  return { config, change };
}

async function readStoredProxy(): Promise<ProxyConfig> {
  const answer = await appBridge.proxy.getConfig();
  debugLogger.log('[ProxySettings]', translate('proxy.configReceived'), answer);
  if (!answer.success) throw new Error(answer.error);
  const { enabled, protocol, host, port } = { ...PROXY_DEFAULTS, ...answer.data };
  const config = { enabled, host, port, protocol: typeof protocol === 'string' ? protocol : 'http' };
  debugLogger.log('[ProxySettings]', translate('proxy.configNormalized'), config);
  return config;
}

function findChanges(before: ProxyConfig, now: ProxyConfig): Partial<ProxyConfig> {
  return Object.fromEntries(
    Object.entries(now).filter(([name, value]) => value !== Reflect.get(before, name)),
  );
}

/** What a failed save was to change is still as before, unless a later save has changed it again. */
function takeBack(changes: Partial<ProxyConfig>, before: ProxyConfig, now: ProxyConfig): ProxyConfig {
  const lost = Object.entries(changes).filter(([name, value]) => value === Reflect.get(now, name));
  return { ...now, ...Object.fromEntries(lost.map(([name]) => [name, Reflect.get(before, name)])) };
}

/** Answers why it failed, if it did. */
async function saveProxy(config: Partial<ProxyConfig>): Promise<string | undefined> {
  debugLogger.log('[ProxySettings] 自动保存配置', config);
  try {
    const answer = await appBridge.proxy.saveConfig(config);
    return answer.success ? undefined : answer.error || translate('proxy.saveFailed');
  } catch (error) {
    return errorMessage(error) || translate('proxy.saveFailed');
  }
}
