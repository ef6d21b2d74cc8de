/*
 * Tries the proxy given in config and reports the start and the outcome as snackbars. It reads
 * nothing from the stored settings, so an edit can be tested before its save. The button is busy
 * for the length of the test and disabled while the proxy is switched off.
 */
import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import type { ProxyConfig } from '../../../common/types/system/proxy';
import { useI18n } from '../../i18n/translate';
import { debugLogger } from '../../utils/debugLogger';
import { ActionButton } from '../shared/ActionButton';
import { useSettingsPage } from '../shared/useSettingsPage';

/** Sends a request through the proxy on screen, saved or not. */
export function ProxyTestButton({ config }: { readonly config: ProxyConfig }) {
  const { t } = useI18n();
  const { showSnackbar } = useSettingsPage();
  const [isTesting, setTesting] = useState(false);

  const test = async () => {
    setTesting(true);
    showSnackbar(t('proxy.testingConnection'), 'info');
    debugLogger.log('[ProxySettings]', t('proxy.testConfig'), config);
    try {
      const answer = await appBridge.proxy.test(config);
      // A refused test is a normal answer and doesn't throw, so it is told apart here from a
      // broken call, which ends in the catch.
      if (!answer.success) return showSnackbar(answer.error || t('proxy.connectionFailed'), 'error');
      const latency = `${t('common.latency')}: ${answer.data?.latency}ms`;
      showSnackbar(`${t('proxy.testConfig')} ${t('common.success')}! ${latency}`, 'success');
    } catch (error) {
      showSnackbar(`${t('proxy.testFailed')}: ${errorMessage(error)}`, 'error');
    } finally {
      // Runs after the early return and after an error too; without it the button would stay busy.
      setTesting(false);
    }
  };
  return (
    <ActionButton busy={isTesting} disabled={!config.enabled} onClick={test} sx={{ marginLeft: 'auto' }}>
      {t(isTesting ? 'proxy.testing' : 'proxy.testProxy')}
    </ActionButton>
  );
}
