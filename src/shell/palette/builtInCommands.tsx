/*
 * Holds the table of built-in commands and the wrappers that decide when the palette closes. Every
 * entry runs through closeAnd, directly or by way of show, so the palette is gone before the
 * action starts. An entry's category puts it into a group, and its id serves as React key, as part
 * of the row's element id and as the mark that it is running, so it must be unique.
 */
import { flushSync } from 'react-dom';
import { GLOBAL_COMMANDS } from '../../../common/commands';
import { promptClipUrl } from '../../clipper/promptClipUrl';
import {
  ZezarCalendarIcon,
  ZezarNoteIcon,
  ZezarPluginIcon,
  ZezarSettingsIcon,
  ZezarSparkleIcon,
  ZezarTodoIcon,
  ZezarWhiteboardIcon,
} from '../../icons/appIcons';
import { AttachIcon, FileIcon } from '../../icons/composerIcons';
import { EditIcon } from '../../icons/listIcons';
import { WidgetIcon } from '../../icons/widgetIcons';
import { useStore } from '../../store/useStore';
import { askAiToCreateWidget } from '../../store/widgets/askAi';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { COMMAND_ACTIONS } from '../startup/commands';
import { createAndShowWhiteboard, showSelectedNote } from '../startup/openNotes';
import type { PaletteCommand } from './paletteCommand';

type Run = PaletteCommand['run'];

/** The program's own commands. */
export const BUILT_IN_COMMANDS: readonly PaletteCommand[] = [
  {
    id: 'new-note',
    title: GLOBAL_COMMANDS.newNote.name,
    description: '创建一个新的 Markdown 笔记',
    category: '笔记',
    icon: <EditIcon />,
    // Undefined when the table has no entry for the command; the row then shows Enter in place of
    // a key.
    findKey: (shortcuts) => shortcuts[GLOBAL_COMMANDS.newNote.id]?.currentKey,
    run: closeAnd(COMMAND_ACTIONS['new-note']),
  },
  {
    id: 'new-whiteboard',
    title: '新建画布笔记',
    description: '创建一个新的画布笔记',
    category: '笔记',
    icon: <ZezarWhiteboardIcon />,
    run: closeAnd(() => createAndShowWhiteboard('新建画布')),
  },
  {
    id: 'new-widget',
    title: '新建组件',
    description: '在 AI 小窗里描述需求，生成一个小应用（天气看板、记账导入、定时提醒、读书汇总…）',
    category: '组件',
    icon: <ZezarSparkleIcon />,
    run: closeAnd(askAiToCreateWidget),
  },
  {
    id: 'widget-store',
    title: '浏览组件',
    description: '在插件 / 组件中心查看全部组件，或从商店添加',
    category: '组件',
    icon: <WidgetIcon />,
    run: closeAnd(() =>
      afterDialogs(() => useStore.getState().openPluginStore({ type: 'widget', tab: 'installed' })),
    ),
  },
  {
    id: 'clip-url',
    title: '剪藏网页链接',
    description: '粘贴链接，抓取正文保存为笔记',
    category: '剪藏',
    icon: <AttachIcon />,
    run: closeAnd(clipAndShow),
  },
  {
    id: 'view-notes',
    title: '查看笔记列表',
    description: '切换到笔记视图',
    category: '视图',
    icon: <ZezarNoteIcon />,
    run: show('notes'),
  },
  {
    id: 'view-todos',
    title: '查看待办事项',
    description: '切换到待办事项视图',
    category: '视图',
    icon: <ZezarTodoIcon />,
    findKey: (shortcuts) => shortcuts[GLOBAL_COMMANDS.newTodo.id]?.currentKey,
    run: show('todo'),
  },
  {
    id: 'view-calendar',
    title: '查看日历',
    description: '切换到日历视图',
    category: '视图',
    icon: <ZezarCalendarIcon />,
    run: show('calendar'),
  },
  {
    id: 'open-external-file',
    title: '打开文件…',
    description: '只读打开 Markdown / 纯文本 / Excalidraw 文件，可导入为笔记',
    category: '文件',
    icon: <FileIcon />,
    run: closeAnd(COMMAND_ACTIONS['open-file']),
  },
  {
    id: 'open-settings',
    title: '打开设置',
    description: '打开应用设置',
    category: '系统',
    icon: <ZezarSettingsIcon />,
    run: closeAnd(COMMAND_ACTIONS['open-settings']),
  },
  {
    id: 'open-plugins',
    title: '插件商店',
    description: '浏览和安装插件',
    category: '系统',
    icon: <ZezarPluginIcon />,
    run: show('plugins'),
  },
];

/**
 * This and closeAnd have to stay function declarations: the table above calls them while the
 * module loads, when a const defined down here would not be initialised yet.
 */
function show(view: string): Run {
  return closeAnd(() => afterDialogs(() => useStore.getState().setCurrentView(view)));
}

/**
 * The returned promise settles only when the action has, which keeps the command marked as running
 * until then. An action that rejects passes its error on to the caller, with the palette already
 * closed.
 */
function closeAnd(act: () => unknown): Run {
  return async (close) => {
    // Without flushSync React could put off the state change behind close, and the action would
    // start with the palette still open and listening to the keys.
    flushSync(close); // It gives the keyboard back before something else takes it.
    await act();
  };
}

async function clipAndShow(): Promise<void> {
  const clip = await promptClipUrl();
  // No clip or no note id means that there is nothing to show, so the current view and selection
  // stay.
  if (!clip?.noteId) return;
  const { loadNotes, setSelectedNoteId } = useStore.getState();
  // Loaded before the selection is set, so that the list can already hold the new note when it is
  // selected.
  await loadNotes();
  // Asked after the wait, since the answer may have changed during it. The list is fresh by then,
  // but selection and view are left alone.
  if (clip.hasGoneOn()) return;
  setSelectedNoteId(clip.noteId);
  showSelectedNote();
}
