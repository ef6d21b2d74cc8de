/*
 * Builds the bar above a note from the editing store and from the handlers passed in. Typing goes
 * to editing.edit and comes back through the store as the new title. Row, tags and type switch are
 * measured, and from their widths follows how many actions get a button; the rest go to the menu.
 * Export menu, details and history hang on the same bar and are opened by those actions.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import InputBase from '@mui/material/InputBase';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import type { NoteType, PageNote } from '../../../common/types/notes/note';
import { translate } from '../../i18n/translate';
import { ChevronUpIcon } from '../../icons/headerIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { useNoteDetails } from '../details/useNoteDetails';
import { ExportMenu } from '../export/ExportMenu';
import { useVersionHistory } from '../history/useVersionHistory';
import type { NoteEditing } from '../note/NoteEditing';
import { resumeWriting } from '../note/writingPlace';
import { useWidth } from '../toolbar/useWidth';
import { ActionRow } from './ActionRow';
import { enterText } from './enterText';
import { listMenuActions } from './menuActions';
import { listNoteActions, type NoteActionsInput } from './noteActions';
import { SaveStatus } from './SaveStatus';
import { TagsButton } from './TagsButton';
import { TypeSwitch } from './TypeSwitch';
import { useCaretInTitle } from './useCaretInTitle';
import { useShowInGraph } from './useShowInGraph';
import { visibleActionCount } from './visibleActionCount';

/**
 * The three left out are made in the header itself; everything else passes through the rest
 * parameter to listNoteActions.
 */
interface NoteHeaderProps extends Omit<NoteActionsInput, 'details' | 'isExportOpen' | 'onExport'> {
  readonly editing: NoteEditing;
  readonly note: PageNote;
  readonly onTypeChange: (type: NoteType) => void;
  readonly onPromoteTasks?: () => void;
  readonly onCollapse: () => void;
}

/** The title and the tags of a note, whether it is saved, and what can be done with it. */
export function NoteHeader({
  editing,
  note,
  onTypeChange,
  onPromoteTasks,
  onCollapse,
  ...input
}: NoteHeaderProps) {
  // Each selector takes a single value, so these subscriptions render the header again only when
  // that value changes.
  const noteId = useStore(editing.store, (state) => state.noteId);
  const title = useStore(editing.store, (state) => state.title);
  const isCompact = useMediaQuery('(max-width: 1180px)');
  const titleField = useRef<HTMLInputElement>(null);
  // Another note mounts another field, because noteId is its key. Effects run after that, so the
  // ref already holds the new field. Without a note there is nothing to resume, and editing the
  // same note does not run this again.
  useEffect(() => {
    if (noteId !== null && titleField.current) {
      resumeWriting(noteId, { field: titleField.current, write: typeInLine });
    }
  }, [noteId]);
  // When the value of a field is replaced from outside, the browser puts the caret at its end;
  // this hook gets the field to keep the caret's place.
  useCaretInTitle(editing, titleField);
  const row = useRef<HTMLDivElement>(null);
  const tags = useRef<HTMLDivElement>(null);
  // While this or the width of the tags is undefined, the action row is not rendered at all, since
  // its count could not be worked out.
  const width = useWidth(row);
  const tagsWidth = useWidth(tags);
  const typeSwitch = useRef<HTMLDivElement>(null);
  const switchWidth = useWidth(typeSwitch);
  const isWhiteboard = useStore(editing.store, (state) => state.noteType === 'whiteboard');
  // The element that was clicked is both the place of the export menu and the sign that it is
  // open; null means closed.
  const [exportAnchor, setExportAnchor] = useState<HTMLElement | null>(null);
  // Gives two parts that belong together: the button joins the actions, the popover is rendered at
  // the end of the header.
  const details = useNoteDetails(editing, note);
  const actions = listNoteActions({
    ...input,
    details: details.button,
    isExportOpen: exportAnchor !== null,
    onExport: isWhiteboard ? undefined : setExportAnchor,
  });
  const history = useVersionHistory(editing, noteId);
  // useShowInGraph is a hook although it stands inside an argument, so this call must be reached
  // on every render and can't move behind a condition.
  const menuActions = listMenuActions({
    onShowHistory: history.open,
    onPromoteTasks,
    onShowInGraph: useShowInGraph(noteId),
  });

  return (
    <Box sx={{ padding: '8px 12px', borderBottom: '1px solid', borderColor: 'divider' }}>
      <Box ref={row} sx={{ display: 'flex', alignItems: 'center' }}>
        <SaveStatus editing={editing} />
        <Divider orientation="vertical" flexItem sx={{ margin: '6px 4px' }} />
        {/* Undo must not bring back the title of another note. */}
        <InputBase
          key={noteId}
          inputRef={titleField}
          value={title}
          onChange={(event) => editing.edit({ title: event.target.value })}
          onKeyDown={(event) => {
            // While an input method is composing, Enter confirms the word being typed and must
            // stay in the title.
            if (event.key !== 'Enter' || isImeComposing(event)) return;
            event.preventDefault(); // The key would also break the first line.
            enterText(event.currentTarget);
          }}
          placeholder={translate('common.noteTitlePlaceholder')}
          inputProps={{ 'aria-label': translate('common.noteTitlePlaceholder') }}
          sx={{
            flex: 1,
            minWidth: 120,
            paddingX: '8px',
            fontSize: '1.05rem',
            fontWeight: 600,
          }}
        />
        {/* In the smallest windows the tags are cut off. What is measured keeps its width. */}
        <Box sx={{ minWidth: 0, display: 'flex', overflow: 'hidden' }}>
          <Box ref={tags} sx={{ flexShrink: 0, display: 'flex', marginX: '4px' }}>
            <TagsButton editing={editing} maxWidth={isCompact ? 112 : 156} />
          </Box>
        </Box>
        <TypeSwitch
          ref={typeSwitch}
          value={isWhiteboard ? 'whiteboard' : 'markdown'}
          iconOnly={isCompact}
          onChange={onTypeChange}
        />
        {width !== undefined && tagsWidth !== undefined && (
          <ActionRow
            actions={actions}
            menuActions={menuActions}
            visibleCount={visibleActionCount({ width, tagsWidth, switchWidth, actionCount: actions.length })}
          />
        )}
        <CompactIconButton title={translate('notes.collapseToolbar')} onClick={onCollapse}>
          <ChevronUpIcon />
        </CompactIconButton>
      </Box>
      <ExportMenu anchorEl={exportAnchor} onClose={() => setExportAnchor(null)} editing={editing} />
      {details.popover}
      {history.dialog}
    </Box>
  );
}

/** Into the field that has the keyboard. */
function typeInLine(words: string): void {
  // Inserting through the browser puts the words at the caret, keeps undo working and fires an
  // input event, so onChange passes them to the store; setting the value directly would do none of
  // this. The title has one line, so "a\nb" becomes "a b".
  document.execCommand('insertText', false, words.replaceAll('\n', ' '));
}
