import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { LINE_HEIGHT, NOTE_PADDING, noteTextSx } from '../../markdown/preview/styles/noteTextSx';
import { withoutOuterMargins } from '../../markdown/preview/styles/withoutOuterMargins';
import { calmOpeningSx } from '../../markdown/preview/useCalmOpening';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { taskListSx } from '../../ui/styles/taskLists';
import { calloutSx } from '../extensions/calloutSx';
import { viewSx } from '../views/viewSx';
import { atomSx } from './atomSx';
import { tableSx } from './tableSx';

/** What scrolls the text, and the text in it: the look of the preview, and what only an editor has. */
export function editorSx(theme: Theme): CSSObject {
  return {
    ...scrollbarSx,
    position: 'relative',
    display: 'flex',
    flexDirection: 'column',
    flex: 1,
    minHeight: 0,
    overflowX: 'hidden',
    overflowY: 'auto',
    '& .wysiwyg-editor-content': noteTextSx(theme),
    '& .wysiwyg-editor-content.ProseMirror': [
      columnSx,
      editingSx(theme),
      tableSx(theme),
      atomSx(theme),
      calloutSx,
      viewSx(theme),
    ],
    ...calmOpeningSx(' .wysiwyg-editor-content'),
    // Room for the check buttons of the blocks.
    '&[data-block-select] .wysiwyg-editor-content.ProseMirror': { paddingLeft: 46 },
    // Room to lift the last line to where one likes to write. A host with little room sets the variable.
    '& .wysiwyg-editor-end': { flex: '1 0 var(--zezar-editor-end-height, 40vh)', cursor: 'text' },
  };
}

const columnSx: CSSObject = {
  boxSizing: 'content-box',
  maxWidth: 'var(--zezar-editor-max-width, none)',
  marginInline: 'auto',
  padding: `var(--zezar-editor-padding, ${NOTE_PADDING.top} ${NOTE_PADDING.side} 0)`,
  outline: 'none',
  overflowWrap: 'anywhere',
  ...withoutOuterMargins('&'),
};

function editingSx(theme: Theme): CSSObject {
  const { palette } = theme;
  return {
    '& .is-editor-empty:only-child::before': {
      content: 'attr(data-placeholder)',
      float: 'left',
      height: 0,
      color: palette.text.disabled,
      pointerEvents: 'none',
    },
    // In the editor, tables, code and pictures have margins that the look of the preview doesn't know of.
    '& blockquote > :last-child, & blockquote > .react-renderer:last-child > *': { marginBottom: 0 },
    '& a:is([data-wiki-target], [href^="app:" i], [href^="file:" i])': { cursor: 'pointer' },
    '& ul[data-type="taskList"]': [
      taskListSx(theme),
      {
        '& > li': { marginBlock: 0 },
        '& > li > :is(label, .zezar-task-meta)': { height: `${LINE_HEIGHT}em`, marginTop: '0.1em' },
        '& > li > div > :is(p, ul, ol)': { marginBlock: '0.1em' },
      },
    ],
    // An input method that writes over everything begins behind a box or picture that can't be selected, and loses its first letter.
    '&.all-selected > :is(:first-child, :last-child)': {
      '&[contenteditable="false"], &[contenteditable="false"] *, & :is(label, .zezar-task-meta)': {
        userSelect: 'text',
        // With such a one at the other end as well, the browser would select nothing.
        WebkitUserModify: 'read-write',
      },
      // A letter that replaces everything would stay in the card of a file.
      '&[contenteditable="false"] :is(button, button *)': { WebkitUserModify: 'read-only' },
    },
    '&.ProseMirror-focused .ProseMirror-selectednode': {
      borderRadius: '4px',
      outline: `2px solid ${alpha(palette.primary.main, 0.5)}`,
      outlineOffset: '2px',
    },
    '& .ProseMirror-gapcursor::after': { borderTopColor: palette.text.primary },
    '& .ai-assist-selection': {
      borderRadius: '2px',
      backgroundColor: palette.mode === 'dark' ? 'rgba(96, 165, 250, 0.32)' : 'rgba(59, 130, 246, 0.2)',
      boxDecorationBreak: 'clone',
    },
  };
}
