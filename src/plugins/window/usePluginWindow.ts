import { create } from 'zustand';
import type { PluginManifest } from '../../../common/types/plugins/plugin';
import type { PluginWindowRequest } from '../../../common/types/plugins/pluginStore';
import { getPluginBridge, loadPluginFile } from '../../api/plugins';
import { isUserWriting } from '../../store/followUser';
import { loadPluginKit, type PluginKit } from '../../store/plugins/pluginKit';
import { notifyWithAction } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { prepareWindowDocument } from './windowDocument';

export interface PluginWindow extends PluginWindowRequest {
  /** Counts the requests: each gets a frame of its own, also for the same page. */
  readonly number: number;
  readonly htmlContent: string;
  readonly manifest: PluginManifest | undefined;
  readonly kit: PluginKit;
}

/** The one window of a plugin that is shown. */
export const usePluginWindow = create<{ readonly shown: PluginWindow | null }>()(() => ({ shown: null }));

let requestCount = 0;
/** The fields of the shown window in which the user has written. */
const written = new Set<HTMLElement>();

/** The elements of a frame are of its own classes. */
export function noteWritten(target: EventTarget | null): void {
  if (target) written.add(target as HTMLElement);
}

function hasWords(): boolean {
  return [...written].some(
    (field) => field.isConnected && ('value' in field ? field.value : field.textContent) !== '',
  );
}

/** It takes the place of the window that is shown. What the user has written there goes only with a page that its plugin puts there. */
export async function openPluginWindow(request: PluginWindowRequest): Promise<void> {
  debugLogger.log('插件请求打开窗口:', request);
  requestCount += 1;
  const number = requestCount;
  try {
    const kit = await loadPluginKit();
    const [file, plugin] = await Promise.all([
      loadPluginFile(request.pluginId, request.url),
      getPluginBridge()?.getDetails(request.pluginId),
    ]);
    if (!file.success) return console.error('加载插件文件失败:', file.error);
    const isOvertaken = (usePluginWindow.getState().shown?.number ?? 0) > number;
    if (isOvertaken || plugin?.enabled === false) return;
    const htmlContent = prepareWindowDocument(file.content, location);
    const shown = { ...withDefaults(request), number, htmlContent, manifest: plugin?.manifest, kit };
    const show = () => {
      written.clear();
      usePluginWindow.setState({ shown });
    };
    const present = usePluginWindow.getState().shown;
    const isOwn = present?.pluginId === shown.pluginId;
    const isWritten = present !== null && hasWords();
    if (isWritten && isOwn && present.url === shown.url) return;
    if (isUserWriting() || (isWritten && !isOwn))
      notifyWithAction(`插件窗口「${shown.title}」已准备好`, { label: '查看', onClick: show });
    else show();
  } catch (error) {
    console.error('加载插件窗口失败:', error);
  }
}

export function closeWindowOf(pluginId: string): void {
  if (usePluginWindow.getState().shown?.pluginId === pluginId) usePluginWindow.setState({ shown: null });
}

function withDefaults({ title, width, height, resizable, closable, ...page }: PluginWindowRequest) {
  return {
    ...page,
    title: String(title || '插件窗口'),
    width: Number(width) || 800,
    height: Number(height) || 600,
    resizable: resizable !== false,
    closable: closable !== false,
  };
}
