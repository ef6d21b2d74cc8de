import { useEffect } from 'react';
import type { PluginNotification } from '../../../common/types/plugins/pluginStore';
import { getPluginBridge } from '../../api/plugins';
import { notifyError, notifyInfo, notifySuccess, notifyWarning } from '../../ui/notify/notify';

/** Shows the notifications of plugins as toasts. */
export function PluginNotificationListener() {
  useEffect(() => getPluginBridge()?.onNotification(showToast), []);
  return null;
}

function showToast({ payload }: PluginNotification): void {
  const { title, body, type } = payload ?? {};
  const text = [title, body].filter(Boolean).join(': ');
  if (type === 'error') {
    console.error(new Error(body));
    notifyError(title || '插件错误');
  } else if (type === 'warning') notifyWarning(text);
  else if (type === 'success') notifySuccess(text);
  else notifyInfo(text);
}
