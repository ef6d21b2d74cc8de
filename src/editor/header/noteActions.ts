import type { ComponentType } from 'react';
import { translate } from '../../i18n/translate';
import { ZezarPinIcon, ZezarSparkleIcon } from '../../icons/appIcons';
import { InfoIcon, OpenWindowIcon } from '../../icons/controlIcons';
import { ExpandIcon, ExportIcon } from '../../icons/headerIcons';
import { MarkedDetailsIcon } from '../details/detailsIcons';
import { NavigatorIcon } from '../navigator/NavigatorIcon';
import type { NavigatorSwitch } from '../navigator/useNavigatorSwitch';
import type { AssistantSwitch } from '../window/useAssistantSwitch';

export interface NoteAction {
  readonly key: string;
  readonly label: string;
  readonly icon: ComponentType;
  /** Missing for what is done once, and isn't on or off. */
  readonly isActive?: boolean;
  readonly run: (press: ActionPress) => void;
}

interface ActionPress {
  readonly isShiftHeld: boolean;
  /** Where a menu of the action can hang. */
  readonly anchor: HTMLElement;
}

export interface NoteActionsInput {
  readonly isPinned: boolean;
  readonly isFullScreen: boolean;
  /** Missing where the note has a window of its own already. */
  readonly onOpenWindow?: () => void;
  readonly onTogglePin: () => void;
  /** With Shift the editor fills the screen; otherwise only what stands around the text goes. */
  readonly onFullScreen: (isShiftHeld: boolean) => void;
  readonly details: {
    readonly isOpen: boolean;
    readonly hasTodos: boolean;
    readonly toggle: (anchor: HTMLElement) => void;
  };
  readonly assistant: Pick<AssistantSwitch, 'isOpen' | 'setOpen'>;
  readonly isExportOpen: boolean;
  /** Missing for what can't be written to a file. */
  readonly onExport?: (anchor: HTMLElement) => void;
  /** Missing for a whiteboard. */
  readonly noteNavigator?: NavigatorSwitch;
  /** Only for a whiteboard. */
  readonly onExportPng?: () => void;
}

/** What can be done with a note, the most used first: the last ones are the first to fold away. */
export function listNoteActions({
  isPinned,
  isFullScreen,
  onOpenWindow,
  onTogglePin,
  onFullScreen,
  details,
  assistant,
  isExportOpen,
  onExport,
  noteNavigator,
  onExportPng,
}: NoteActionsInput): readonly NoteAction[] {
  const actions: readonly (NoteAction | undefined)[] = [
    onOpenWindow && {
      key: 'standalone',
      label: translate('notes.openInNewWindow'),
      icon: OpenWindowIcon,
      run: onOpenWindow,
    },
    {
      key: 'fullscreen',
      label: `收起工具栏与侧栏（Shift+点击${isFullScreen ? '退出全屏' : '全屏'}）`,
      icon: ExpandIcon,
      isActive: isFullScreen,
      run: ({ isShiftHeld }) => onFullScreen(isShiftHeld),
    },
    {
      key: 'pin',
      label: translate(isPinned ? 'notes.unpinNote' : 'notes.pinNote'),
      icon: ZezarPinIcon,
      isActive: isPinned,
      run: onTogglePin,
    },
    {
      key: 'related',
      label: `${details.isOpen ? '隐藏' : '显示'}笔记详情${details.hasTodos ? '（有关联待办）' : ''}`,
      icon: details.hasTodos ? MarkedDetailsIcon : InfoIcon,
      isActive: details.isOpen,
      run: ({ anchor }) => details.toggle(anchor),
    },
    {
      key: 'ai',
      label: assistant.isOpen ? '关闭 AI 小窗' : '打开 AI 小窗',
      icon: ZezarSparkleIcon,
      isActive: assistant.isOpen,
      run: () => assistant.setOpen(!assistant.isOpen),
    },
    onExport && {
      key: 'export',
      label: '导出 / 分享笔记',
      icon: ExportIcon,
      isActive: isExportOpen,
      run: ({ anchor }) => onExport(anchor),
    },
    noteNavigator && {
      key: 'navigator',
      label: noteNavigator.isOpen ? '关闭笔记导航/书签' : '打开笔记导航/书签',
      icon: NavigatorIcon,
      isActive: noteNavigator.isOpen,
      run: () => noteNavigator.setOpen(!noteNavigator.isOpen),
    },
    onExportPng && {
      key: 'export-png',
      label: translate('common.exportPngTooltip'),
      icon: ExportIcon,
      run: onExportPng,
    },
  ];
  return actions.filter((action) => action !== undefined);
}
