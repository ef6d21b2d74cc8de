import type { OpenNoteRequest, StoreEvent } from '../../../common/types/plugins/pluginStore';
import {
  executePluginCommand,
  onPluginEvent,
  onPluginOpenWindow,
  onPluginUiRequest,
} from '../../api/plugins';
import { isUserWriting } from '../../store/followUser';
import { toOfferedCommand } from '../../store/main/pluginStore';
import { showNoteInList } from '../../store/showNoteInList';
import { useStore } from '../../store/useStore';
import { notifyWithAction } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { joinEndings } from '../../utils/joinEndings';
import { findNoteById } from '../../utils/notes/noteLookup';
import { closeWindowOf, openPluginWindow } from '../window/usePluginWindow';
import { PluginThemeManager } from './PluginThemeManager';

const themes = new PluginThemeManager();

const COMMAND_REFRESH_EVENTS: readonly StoreEvent['type'][] = [
  'installed',
  'uninstalled',
  'enabled',
  'disabled',
  'ready',
  'error',
  'stopped',
];

/**
 * Takes in the commands, themes and wishes of plugins. Answers how to end it. It has to run as the page starts: what
 * plugins said before reaches only the first who listen.
 */
export function followPlugins(): () => void {
  if (!('ZezarPlugin' in window))
    Object.assign(window, { ZezarPlugin: { executeCommand: executePluginCommand } });
  void useStore.getState().refreshPluginCommands();
  return joinEndings(
    onPluginEvent(takeInEvent),
    onPluginUiRequest(openNote),
    onPluginOpenWindow(openPluginWindow),
  );
}

function takeInEvent(event: StoreEvent): void {
  debugLogger.log('[App] 收到插件事件:', event?.type);
  if (!event?.pluginId) return;
  takeInCommands(event);
  takeInStyles(event);
  // A plugin that is stopping can ask for nothing, so it can't clear up after itself.
  if (event.type === 'uninstalled' || event.type === 'disabled') {
    themes.unregisterAllStyles(event.pluginId);
    closeWindowOf(event.pluginId);
  }
}

function takeInCommands(event: StoreEvent): void {
  const { addPluginCommand, removePluginCommand, refreshPluginCommands } = useStore.getState();
  if (event.type === 'command-registered') {
    addPluginCommand(toOfferedCommand(event.pluginId, event.plugin?.manifest, event.command));
  } else if (event.type === 'command-unregistered') {
    removePluginCommand(event.pluginId, event.commandId);
  } else if (COMMAND_REFRESH_EVENTS.includes(event.type)) {
    void refreshPluginCommands();
  }
}

function takeInStyles(event: StoreEvent): void {
  if (!('styleId' in event)) return;
  const { pluginId, styleId } = event;
  if (event.type === 'plugin:theme-register-style') {
    themes.registerStyle(pluginId, styleId, event.css, event.priority ?? 0);
    debugLogger.log(`[App] 已注册插件主题样式: ${pluginId}/${styleId}`);
  } else if (event.type === 'plugin:theme-update-style') {
    themes.updateStyle(pluginId, styleId, event.css, event.priority);
    debugLogger.log(`[App] 已更新插件主题样式: ${pluginId}/${styleId}`);
  } else {
    themes.unregisterStyle(pluginId, styleId);
    debugLogger.log(`[App] 已移除插件主题样式: ${pluginId}/${styleId}`);
  }
}

async function openNote(request: OpenNoteRequest): Promise<void> {
  const noteId = Number(request?.noteId);
  if (!noteId) return;
  const { notes, loadNotes } = useStore.getState();
  // The page isn't told of the notes that a plugin creates.
  if (!findNoteById(notes, noteId)) await loadNotes();
  const show = () => showNoteInList(noteId);
  if (isUserWriting()) notifyWithAction('插件打开的笔记已准备好', { label: '查看', onClick: show });
  else show();
}
