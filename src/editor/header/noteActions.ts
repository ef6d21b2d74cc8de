import type { ComponentType } from 'react';
import { translate } from '../../i18n/translate';
import { ZezarPinIcon } from '../../icons/appIcons';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { ExpandIcon, ExportIcon } from './headerIcons';

export interface NoteAction {
  readonly key: string;
  readonly label: string;
  readonly icon: ComponentType;
  /** Missing for what is done once, and isn't on or off. */
  readonly isActive?: boolean;
  readonly run: (press: ActionPress) => void;
}

export interface ActionPress {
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
  readonly isExportOpen: boolean;
  /** Missing for what can't be written to a file. */
  readonly onExport?: (anchor: HTMLElement) => void;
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
  isExportOpen,
  onExport,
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
    onExport && {
      key: 'export',
      label: '导出 / 分享笔记',
      icon: ExportIcon,
      isActive: isExportOpen,
      run: ({ anchor }) => onExport(anchor),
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
