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
  const hasLoadFailed = useRef(false);

  useEffect(() => {
    let isShown = true;
    readStoredProxy().then(
      (loaded) => {
        if (!isShown) return;
        stored.current = loaded;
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

  const delayed = useDelayedSave(async (edited: ProxyConfig) => {
    const before = stored.current;
    // Already now: a change back while this is on its way has to be saved too.
    stored.current = edited;
    const failure = await saveProxy(edited);
    if (!failure) return undefined;
    if (stored.current === edited) stored.current = before;
    showSnackbar(failure, 'error');
    return failure;
  }, SAVE_DELAY_MS);

  const change = (changes: Partial<ProxyConfig>) => {
    const edited = { ...config, ...changes };
    setConfig(edited);
    if (!stored.current && hasLoadFailed.current) showSnackbar(LOAD_FAILED, 'error');
    if (!stored.current || shallow(edited, stored.current)) delayed.cancel();
    else delayed.schedule(edited);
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

/** Answers why it failed, if it did. */
async function saveProxy(config: ProxyConfig): Promise<string | undefined> {
  debugLogger.log('[ProxySettings] 自动保存配置', config);
  try {
    const answer = await appBridge.proxy.saveConfig(config);
    return answer.success ? undefined : answer.error || translate('proxy.saveFailed');
  } catch (error) {
    return errorMessage(error) || translate('proxy.saveFailed');
  }
}
