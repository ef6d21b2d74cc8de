import type { CSSObject, Theme } from '@mui/material/styles';
import { scrollbarSx } from '../../../ui/styles/scrollbars';
import { markdownTaskListSx } from '../../../ui/styles/taskLists';
import { calmOpeningSx } from '../useCalmOpening';
import { LINE_HEIGHT, NOTE_PADDING, noteTextSx } from './noteTextSx';
import { withoutOuterMargins } from './withoutOuterMargins';

/** The whole look of a rendered note. */
export function previewSx(theme: Theme): CSSObject {
  return {
    ...scrollbarSx,
    height: '100%',
    padding: `${NOTE_PADDING.top} ${NOTE_PADDING.side} 48px`,
    overflowX: 'hidden',
    overflowY: 'auto',
    // The text keeps to its column, and the scrollbar to the edge.
    '& > *': { maxWidth: 'var(--zezar-editor-max-width, none)', marginInline: 'auto' },
    ...noteTextSx(theme),
    ...withoutOuterMargins('&&'),
    ...calmOpeningSx(''),
    ...markdownTaskListSx(theme),
    '& .task-list-item > .task-list-checkbox, & .task-list-item > p > .task-list-checkbox': {
      height: `${LINE_HEIGHT}em`,
    },
  };
}
