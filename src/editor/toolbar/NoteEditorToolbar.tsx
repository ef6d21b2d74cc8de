import Box from '@mui/material/Box';
import type { Editor } from '@tiptap/core';
import { useMemo, useRef, useState } from 'react';
import { translate } from '../../i18n/translate';
import { PreviewIcon, RewriteIcon, SplitIcon } from '../../icons/commandIcons';
import type { TodoReferenceKind } from '../../markdown/dialect/todoEmbed';
import { useStore } from '../../store/useStore';
import { SegmentedControl } from '../../ui/SegmentedControl';
import type { LinkedItem } from '../../utils/links/itemLinks';
import { appLink } from '../../utils/links/itemLinks';
import { SourceTodoDialog } from '../todos/SourceTodoDialog';
import { applyFormatAction, CLEAR_FORMAT } from './applyFormatAction';
import { moveByArrowKeys } from './moveByArrowKeys';
import { isTool, type ToolActions } from './Tool';
import { ToolRow } from './ToolRow';
import { arrangeToolbar, countFitting } from './toolbarOrder';
import { barSx, toolsSx } from './toolbarStyles';
import { useActiveTools } from './useActiveTools';
import { useFormatKeys } from './useFormatKeys';
import { useWidth } from './useWidth';

type SourceViewMode = 'edit' | 'preview' | 'split';

export interface NoteEditorToolbarProps {
  /** Puts a prefix and a suffix around the selection, or around the placeholder. */
  readonly onInsert: ToolActions['insert'];
  /** Gives the current line a prefix, or takes it away. */
  readonly onBlockFormat?: ToolActions['formatBlock'];
  readonly onClearFormat: ToolActions['clearFormat'];
  /** New todos link back to it. */
  readonly sourceNote?: LinkedItem | null;
  /** No tool works, but the view can still be changed. */
  readonly disabled?: boolean;
  /** The keys for formats work all the same. */
  readonly hidden?: boolean;
  /**
   * The view switch appears when this and onViewModeChange are both given.
   */
  readonly viewMode?: SourceViewMode;
  readonly onViewModeChange?: (mode: SourceViewMode) => void;
  /** With "wysiwyg" the tools work on `editor`, and wait while that is loading. */
  readonly editorMode?: 'markdown' | 'wysiwyg';
  /**
   * Null while it loads. It is ignored in Markdown mode.
   */
  readonly editor?: Editor | null;
  /** Without it the button for recording is left out. */
  readonly findRecordingTarget?: ToolActions['findRecordingTarget'];
  /**
   * Marks the block selection tool as active, in addition to the formats at the caret.
   */
  readonly blockSelectActive?: boolean;
  /**
   * Reaches the tools once there is a rich-text editor; the actions for the source do not have it.
   */
  readonly onToggleBlockSelect?: () => void;
}

const VIEW_MODES = [
  { value: 'edit', label: '编辑模式', icon: RewriteIcon },
  { value: 'preview', label: '预览模式', icon: PreviewIcon },
  { value: 'split', label: '分屏模式', icon: SplitIcon },
] as const;

/** The tools that write into a note, in the order that the user has chosen, on one line. */
export function NoteEditorToolbar({
  onInsert,
  onBlockFormat = (prefix) => onInsert(prefix, '', ''),
  onClearFormat,
  sourceNote,
  disabled = false,
  hidden = false,
  viewMode,
  onViewModeChange,
  editorMode = 'markdown',
  editor = null,
  findRecordingTarget,
  blockSelectActive = false,
  onToggleBlockSelect,
}: NoteEditorToolbarProps) {
  const bar = useRef<HTMLDivElement>(null);
  // While this is undefined the row is left out, since the number of fitting tools can not be
  // computed yet.
  const width = useWidth(bar);
  const chosenOrder = useStore(({ toolbarOrder }) => toolbarOrder);
  const isRichText = editorMode === 'wysiwyg';
  // Recording depends on the host and not on the mode, so it is decided apart from isTool. A host
  // that passes a new findRecordingTarget at each render makes this run again each time.
  const entries = useMemo(
    () =>
      arrangeToolbar(chosenOrder, (id) =>
        id === 'audio' ? findRecordingTarget !== undefined : isTool(id, isRichText),
      ),
    [chosenOrder, isRichText, findRecordingTarget],
  );
  const richText = isRichText ? editor : null;
  const { activeIds, headingLevel } = useActiveTools(richText);
  // Null means that no dialog is open. The kind both opens the dialog and tells it where to begin.
  const [todoKind, setTodoKind] = useState<TodoReferenceKind | null>(null);
  // Blank lines around the link make it a paragraph of its own. The source has room anywhere, so
  // the answer is true, as the embed buttons expect a boolean.
  const embedLink = (title: string, address: string) => {
    onInsert(`\n\n[${title}](${address})\n\n`, '', '');
    return true;
  };
  // In rich text the host's onInsert, onBlockFormat and onClearFormat are bypassed, and the editor
  // is changed directly.
  const actions: ToolActions = richText
    ? { ...actionsOn(richText), headingLevel, toggleBlockSelect: onToggleBlockSelect }
    : {
        insert: onInsert,
        formatBlock: onBlockFormat,
        clearFormat: onClearFormat,
        embedWhiteboard: (reference) => embedLink('关联画布', appLink('whiteboard', reference)),
        embedWidget: (reference, title) => embedLink(title, appLink('widget', reference)),
        referToTodo: setTodoKind,
      };
  // Has to stand before the return for a hidden bar: hooks must run in the same order at each
  // render, and the keys go on working while the tools are hidden. For that the hidden element
  // carries the ref too.
  useFormatKeys(bar, actions);
  if (hidden) return <div ref={bar} hidden />;
  const hasViewSwitch = viewMode !== undefined && onViewModeChange !== undefined;

  return (
    <Box ref={bar} role="toolbar" aria-label="编辑工具栏" onKeyDown={moveByArrowKeys} sx={[toolsSx, barSx]}>
      {width !== undefined && (
        <ToolRow
          entries={entries}
          fitting={countFitting(entries, width, hasViewSwitch)}
          disabled={disabled || (isRichText && !editor)}
          actions={{ ...actions, findRecordingTarget }}
          activeIds={blockSelectActive ? [...activeIds, 'blockSelect'] : activeIds}
        />
      )}
      {hasViewSwitch && (
        <SegmentedControl
          iconOnly
          size="small"
          ariaLabel={translate('toolbar.view')}
          options={VIEW_MODES}
          value={viewMode}
          onChange={onViewModeChange}
          sx={{ marginLeft: 'auto' }}
        />
      )}
      {todoKind && (
        <SourceTodoDialog
          kind={todoKind}
          sourceNote={sourceNote}
          onInsert={onInsert}
          onClose={() => setTodoKind(null)}
        />
      )}
    </Box>
  );
}

/**
 * Covers what the editor alone can do; the caller adds the heading level and the block selection.
 */
function actionsOn(editor: Editor): ToolActions {
  // Moves behind the selection before inserting, as insertContent would replace what is selected.
  // The answer of run() tells the embed buttons whether it worked.
  const embed = (type: string, attrs: Readonly<Record<string, string>>) =>
    editor.chain().focus().goBehindSelection().insertContent({ type, attrs }).leaveSelectedBlock().run();
  return {
    insert: (prefix, suffix, placeholder) => applyFormatAction(editor, prefix, suffix, placeholder),
    formatBlock: (prefix) => applyFormatAction(editor, prefix),
    // CLEAR_FORMAT travels in the place of a prefix, and applyFormatAction has to tell it apart
    // from one.
    clearFormat: () => applyFormatAction(editor, CLEAR_FORMAT),
    embedWhiteboard: (reference) => embed('whiteboardEmbed', { reference }),
    embedWidget: (reference, title) => embed('widgetEmbed', { reference, title }),
    // Here the editor itself takes up the request, so the dialog for the source stays closed.
    referToTodo: (kind) => editor.commands.requestTodoReference(kind),
  };
}
