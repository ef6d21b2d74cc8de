import { useCallback, useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import {
  listAvailablePlugins,
  listInstalledPlugins,
  onPluginEvent,
  scanLocalPlugins,
} from '../../api/plugins';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { applyStoreEvent, type PluginLists } from './pluginLists';

const NOTHING: PluginLists = { market: [], installed: [], local: [] };

const early = new EarlyAnswer<void, Omit<PluginLists, 'local'>>(async () => {
  const [market, installed] = await Promise.all([listAvailablePlugins(), listInstalledPlugins()]);
  return { market: toList(market), installed: toList(installed) };
});

/** Before the store is drawn. */
export const askForPlugins = () => early.ask();

/** What the store knows of plugins, for as long as it is shown. The folders are scanned only for their own tab. */
export function usePluginLists(isLocalTab: boolean) {
  const [lists, setLists] = useState<PluginLists>(() => ({ ...NOTHING, ...early.find() }));
  const [isLoading, setLoading] = useState(true);
  const [isScanning, setScanning] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const load = useCallback(async () => {
    setLoading(true);
    setError(null);
    try {
      const found = await early.request();
      setLists((last) => ({ ...last, ...found }));
    } catch (failure) {
      console.error('加载插件数据失败', failure);
      setError(errorMessage(failure) || '加载插件数据失败');
    }
    setLoading(false);
  }, []);

  const scan = useCallback(async () => {
    setScanning(true);
    try {
      const local = toList(await scanLocalPlugins());
      setLists((last) => ({ ...last, local }));
    } catch (failure) {
      console.error('加载本地插件失败', failure);
    }
    setScanning(false);
  }, []);

  useEffect(() => {
    void load();
    return onPluginEvent((event) => setLists((last) => applyStoreEvent(last, event)));
  }, [load]);
  useEffect(() => {
    if (isLocalTab) void scan();
  }, [isLocalTab, scan]);

  /** The scan too, or a card of the folders would go on as it was before an action. */
  const reload = async () => {
    await Promise.all([load(), isLocalTab && scan()]);
  };
  return { lists, isLoading, isScanning, error, reload };
}

function toList<Item>(answer: readonly Item[]): readonly Item[] {
  return Array.isArray(answer) ? answer : [];
}
