import { findCatalogSetting, SETTINGS_CATALOG } from '../../../common/chat/settingsCatalog';
import type { AcceptedSetting } from '../../../common/types/ai/actionExecution';
import { requireBridge } from '../../api/bridge';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';

/** The settings that the assistant may change and only the page knows. */
export function currentAppSettings(): Record<string, unknown> {
  const stores = { app: useStore.getState(), prefs: usePrefsStore.getState() };
  return Object.fromEntries(
    SETTINGS_CATALOG.flatMap(({ key, store }) =>
      store === 'database' ? [] : [[key, Reflect.get(stores[store], key)]],
    ),
  );
}

/** The core has checked keys and values. When they can't be stored this fails, and the page stays as it was. */
export async function applySettingsChanges(changes: readonly AcceptedSetting[]): Promise<void> {
  const stored = changes.filter(({ key }) => findCatalogSetting(key)?.store !== 'prefs');
  if (stored.length > 0) {
    const values = Object.fromEntries(stored.map(({ key, value }) => [key, value]));
    const answer = await requireBridge().settings.setMultiple(values);
    if (!answer.success) throw new Error(answer.error || '保存设置失败');
  }
  changes.forEach(applyInPage);
  window.dispatchEvent(new Event('zezar:settings-updated'));
}

function applyInPage({ key, value }: AcceptedSetting): void {
  const store = findCatalogSetting(key)?.store;
  if (store === 'prefs') usePrefsStore.setState({ [key]: value });
  if (store !== 'app') return;
  const setter: unknown = Reflect.get(
    useStore.getState(),
    `set${key.charAt(0).toUpperCase()}${key.slice(1)}`,
  );
  if (typeof setter === 'function') setter(value);
}
