/*
 * Lays out the pane for the window's selected note: the header or a small button that brings it
 * back, notices and the conversion dialog, then either the whiteboard or the Markdown text. One
 * `editing` object from useNoteEditing goes to the children that show or change the note, and the
 * ref of the outer box is shared with the hooks that need the DOM. The hooks must all stay above
 * the early return for no note, since React needs them in the same order at each render. The
 * chosen view lives here, above the switch between board and text, so a board shown in between
 * doesn't reset it.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useEffect, useRef, useState } from 'react';
import { translate } from '../i18n/translate';
import { ZezarNoteIcon } from '../icons/appIcons';
import { ChevronDownIcon } from '../icons/controlIcons';
import type { WYSIWYGEditorHandle } from '../richtext/editor/editorFace';
import { CompactIconButton } from '../ui/CompactIconButton';
import { reportResult } from '../ui/notify/notify';
import { isWhiteboardNote } from '../utils/whiteboards/whiteboardContent';
import { LazyWhiteboardEditor } from '../whiteboard/LazyWhiteboardEditor';
import { useWhiteboardHandle } from '../whiteboard/useWhiteboardHandle';
import { ConversionQuestion } from './conversion/ConversionQuestion';
import { useTypeConversion } from './conversion/useTypeConversion';
import { NoteHeader } from './header/NoteHeader';
import { SaveFailure } from './header/SaveFailure';
import { useHeaderVisibility } from './header/useHeaderVisibility';
import { WikiLinkHoverCard } from './links/hoverCard/WikiLinkHoverCard';
import { NoteText } from './NoteText';
import { NoteWindowNavigator } from './navigator/NoteWindowNavigator';
import { useNavigatorSwitch } from './navigator/useNavigatorSwitch';
import { openInWindow } from './note/openInWindow';
import { useNoteEditing } from './note/useNoteEditing';
import { keepWritingPlace, useWritingPlace, writeOnAfterPreview } from './note/writingPlace';
import { LazyWYSIWYGEditor } from './RichTextPane';
import type { MarkdownView } from './source/MarkdownPanes';
import { AiSuggestionRows } from './tags/AiSuggestionRows';
import { useAiSuggestions } from './tags/useAiSuggestions';
import { promoteNoteTasks } from './todos/promoteNoteTasks';
import { useUndoInPlace } from './useUndoInPlace';
import { useNoteVoice } from './voice/useNoteVoice';
import { useReadingPlace } from './wikiTargets/useReadingPlace';
import { useWikiLinks } from './wikiTargets/useWikiLinks';
import { NoteWindowAssistant } from './window/NoteWindowAssistant';
import { StandaloneNotice } from './window/StandaloneNotice';
import { useAssistantSwitch } from './window/useAssistantSwitch';

interface NoteEditorProps {
  /** Missing where there is no sidebar. */
  readonly onCollapseSidebar?: () => void;
}

/** Shows the selected note of the window, and saves what is changed in it. */
export function NoteEditor({ onCollapseSidebar }: NoteEditorProps) {
  const editor = useRef<HTMLDivElement>(null);
  const { editing, note, isStandalone, isLeaving, onBoardShown } = useNoteEditing(editor);
  const [chosenView, setView] = useState<MarkdownView>('edit');
  const { isShown, setIsShown, isFullScreen, toggleFullScreen } = useHeaderVisibility(editor);
  // Null means a standalone window, while undefined means that no note is selected, so the two
  // cases stay distinct for the hook.
  const jumpToSection = useReadingPlace(editor, isStandalone ? null : note);
  const openLink = useWikiLinks(jumpToSection);
  // Handed down through NoteText to RichTextPane, which gives it to the rich-text editor as its
  // ref. It is null until that editor has mounted, so whoever uses it has to cope with null.
  const richText = useRef<WYSIWYGEditorHandle>(null);
  const whiteboard = useWhiteboardHandle();
  const conversion = useTypeConversion(editing, whiteboard);
  const suggestions = useAiSuggestions(note?.id ?? null);
  const noteNavigator = useNavigatorSwitch(note !== undefined && !isWhiteboardNote(note));
  const assistant = useAssistantSwitch(isStandalone);
  const voice = useNoteVoice(editing);
  useUndoInPlace();
  useWritingPlace(editor, note?.id);
  const [viewedId, setViewedId] = useState(note?.id);
  const [isForWriting, setIsForWriting] = useState(false);
  // Set during rendering and not in an effect, so React renders again before the children see the
  // old view for the new note. With the preview chosen, going from a filled note 3 to an empty
  // note 4 makes `isForWriting` true and `view` 'edit'; going on to a filled note 5 makes it
  // false, and the preview is back.
  if (viewedId !== note?.id) {
    setViewedId(note?.id);
    // Decided only when the id changes. If it followed the content, the first letter typed into an
    // empty note would throw the user into the preview.
    setIsForWriting(!note?.content);
  }
  // An empty note is opened to be written in, and its preview would take no letters. The next one is read on.
  const view = chosenView === 'preview' && isForWriting ? 'edit' : chosenView;
  useEffect(() => {
    // For the first text that is opened, whatever stands here before.
    if (!isStandalone) void LazyWYSIWYGEditor.load();
  }, [isStandalone]);

  // The ref is set in this branch too, so the hooks above find an element even while no note is
  // selected.
  if (!note) {
    return (
      <Box ref={editor} sx={{ height: '100%' }}>
        <NoSelection />
      </Box>
    );
  }

  const isBoard = isWhiteboardNote(note);
  // With Shift it only switches full screen and leaves the header alone. Without it the header
  // goes, and the sidebar too where there is one; the header's own `onCollapse` leaves the sidebar
  // as it is.
  const reduce = (isShiftHeld: boolean) => {
    if (isShiftHeld) {
      void toggleFullScreen();
      return;
    }
    setIsShown(false);
    onCollapseSidebar?.();
  };
  // Compares with `view`, what is really shown, and not with `chosenView`: for an empty note the
  // choice may be 'preview' while the source is on screen. The writing place is kept before the
  // state changes, as the source is still in the DOM then. Clearing `isForWriting` lets a preview
  // that is asked for by hand win over the rule for empty notes.
  const changeView = (next: MarkdownView) => {
    if (next === 'preview' && view !== 'preview') keepWritingPlace(note.id, editor.current);
    if (next !== 'preview' && view === 'preview') writeOnAfterPreview(note.id);
    setIsForWriting(false);
    setView(next);
  };

  // The box has to stay positioned, because the button that expands the header and the word count
  // place themselves absolutely against it. While `isLeaving` holds, `inert` keeps pointer, focus
  // and keys away from everything inside.
  return (
    <Box
      ref={editor}
      data-zezar-note-editor="true"
      inert={isLeaving}
      sx={{
        position: 'relative',
        height: '100%',
        display: 'flex',
        flexDirection: 'column',
        // A held picture of more than the pane would be pressed into it.
        overflow: 'clip',
        '--board-corner': isBoard && !isShown ? '34px' : '0px',
        '&:fullscreen, &::backdrop': { backgroundColor: 'background.paper' },
      }}
    >
      {isShown ? (
        <NoteHeader
          editing={editing}
          note={note}
          isPinned={Boolean(note.is_pinned)}
          isFullScreen={isFullScreen}
          onOpenWindow={isStandalone ? undefined : () => openInWindow(note)}
          onTogglePin={async () => reportResult(await editing.notes.togglePinNote(note.id), '切换置顶')}
          onFullScreen={reduce}
          onExportPng={isBoard ? whiteboard.exportScenePng : undefined}
          onPromoteTasks={isBoard ? undefined : () => promoteNoteTasks(editing, note, richText.current)}
          onTypeChange={conversion.requestTypeChange}
          assistant={assistant}
          noteNavigator={noteNavigator}
          onCollapse={() => setIsShown(false)}
        />
      ) : (
        <CompactIconButton
          title={translate('notes.expandToolbar')}
          onClick={() => setIsShown(true)}
          sx={{ position: 'absolute', top: isBoard ? 21 : 8, right: 16, zIndex: 1 }}
        >
          <ChevronDownIcon />
        </CompactIconButton>
      )}
      {isShown && <AiSuggestionRows editing={editing} suggestions={suggestions} />}
      <WikiLinkHoverCard />
      <SaveFailure editing={editing} />
      <ConversionQuestion editing={editing} conversion={conversion} />
      {!isStandalone && <StandaloneNotice noteId={note.id} />}
      {isBoard ? (
        <LazyWhiteboardEditor noteId={note.id} {...whiteboard.editorProps} onShown={onBoardShown} />
      ) : (
        <NoteText
          editing={editing}
          note={note}
          richText={richText}
          voice={voice}
          showsToolbar={isShown}
          view={view}
          onViewChange={changeView}
          onWikiLinkClick={openLink}
          onOpenAI={assistant.openAiWithPrompt}
        />
      )}
      {isStandalone && <NoteWindowAssistant assistant={assistant} editor={editor} />}
      {isStandalone && noteNavigator && (
        <NoteWindowNavigator {...noteNavigator} editing={editing} editor={editor} />
      )}
    </Box>
  );
}

function NoSelection() {
  return (
    <Box sx={{ height: '100%', display: 'grid', placeContent: 'center', justifyItems: 'center', gap: 1 }}>
      <ZezarNoteIcon sx={{ fontSize: 44, color: 'text.disabled', marginBottom: 1 }} />
      <Typography variant="h6" component="h2">
        {translate('common.selectNoteToEdit')}
      </Typography>
      <Typography variant="body2" color="textSecondary">
        {translate('common.selectOrCreateNote')}
      </Typography>
    </Box>
  );
}
