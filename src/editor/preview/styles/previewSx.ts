/*
 * Builds the style object of a rendered note from the theme: first the scrolling box itself, then
 * the parts for blocks, inline text, boxes, files, code and task lists. The parts are spread in
 * order, so where two share a key the later one replaces the whole earlier value.
 */
import type { CSSObject, Theme } from '@mui/material/styles';
import { scrollbarSx } from '../../../ui/styles/scrollbars';
import { markdownTaskListSx } from '../../../ui/styles/taskLists';
import { blockSx } from './blockSx';
import { boxSx } from './boxSx';
import { codeColorSx } from './codeColorSx';
import { fileSx } from './fileSx';
import { inlineSx } from './inlineSx';

/**
 * Shared by the text and the checkboxes of task lists: at a font size of 16px both come to 28px,
 * which makes a checkbox as high as one line.
 */
const LINE_HEIGHT = 1.75;

/** The whole look of a rendered note. */
export function previewSx(theme: Theme): CSSObject {
  return {
    ...scrollbarSx,
    height: '100%',
    padding: '20px 28px 48px',
    overflowX: 'hidden',
    overflowY: 'auto',
    fontSize: 'var(--zezar-editor-font-size, 1rem)',
    lineHeight: LINE_HEIGHT,
    color: theme.palette.text.primary,
    overflowWrap: 'anywhere',
    userSelect: 'text',
    // The text keeps to its column, and the scrollbar to the edge.
    '& > *': { maxWidth: 'var(--zezar-editor-max-width, none)', marginInline: 'auto' },
    ...blockSx(theme),
    ...inlineSx(theme),
    ...boxSx(theme),
    ...fileSx(theme),
    ...codeColorSx(theme),
    ...markdownTaskListSx(theme),
    '& .task-list-item > .task-list-checkbox, & .task-list-item > p > .task-list-checkbox': {
      height: `${LINE_HEIGHT}em`,
    },
  };
}
