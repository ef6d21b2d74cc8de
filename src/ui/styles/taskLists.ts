import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { nativeCheckboxSx } from '../../theme/checkbox';
import { colorDotSx } from './colorDotSx';

const LINK_GLYPH = encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#000" stroke-width="2.2" stroke-linecap="round">' +
    '<path d="M10.2 13.8a4.4 4.4 0 0 0 6.2 0l3-3a4.4 4.4 0 0 0-6.2-6.2l-1.2 1.2"/>' +
    '<path d="M13.8 10.2a4.4 4.4 0 0 0-6.2 0l-3 3a4.4 4.4 0 0 0 6.2 6.2l1.2-1.2"/></svg>',
);

const PROMOTE = '> .zezar-task-meta .zezar-task-promote';

/** A task list of the rich-text editor. Its names are those that the editor's task items carry. */
export function taskListSx(theme: Theme): CSSObject {
  const { palette } = theme;
  return {
    listStyle: 'none',
    padding: 0,
    '& > li': { display: 'flex', alignItems: 'flex-start', gap: '0.5rem' },
    '& > li > label': {
      display: 'inline-flex',
      alignItems: 'center',
      flexShrink: 0,
      height: '1.7em',
      marginTop: '0.25rem',
      userSelect: 'none',
    },
    '& > li > label > span': { display: 'none' },
    '& > li > label > input[type="checkbox"]': nativeCheckboxSx(theme),
    '& > li > div': { flex: 1, minWidth: 0 },
    // What stands at the end of a line takes its room from that line alone, not from what stands below it.
    '& > li:has(> div > * + *)': {
      display: 'grid',
      gridTemplateColumns: 'auto minmax(0, 1fr) auto',
      '& > *': { gridRow: 1 },
      '& > div': { gridColumn: '2 / -1', display: 'grid', gridTemplateColumns: 'subgrid' },
      '& > div > * + *': { gridColumn: '1 / -1' },
      '& > div > :is(ul, ol)': { marginBlock: 0 },
      '& > .zezar-task-meta': { gridColumn: 3 },
    },
    '& > li[data-checked="true"] > div > p': doneTextSx(theme),
    '& > li.is-missing > div > p': { color: palette.text.disabled },

    '& .zezar-task-meta': {
      display: 'inline-flex',
      alignItems: 'center',
      gap: '4px',
      flexShrink: 0,
      height: '1.7em',
      marginTop: '0.25rem',
      '&:empty': { display: 'none' },
    },
    '& .zezar-task-meta button': {
      display: 'inline-flex',
      alignItems: 'center',
      gap: '5px',
      height: '22px',
      padding: '0 7px',
      border: 'none',
      borderRadius: '6px',
      font: 'inherit',
      fontSize: '12px',
      whiteSpace: 'nowrap',
      color: palette.text.secondary,
      backgroundColor: 'transparent',
      cursor: 'pointer',
      transition: 'background-color 120ms ease, color 120ms ease, opacity 120ms ease',
      '&:hover': { color: palette.text.primary, backgroundColor: palette.action.hover },
      '&:focus-visible': { outline: `2px solid ${alpha(palette.primary.main, 0.5)}` },
    },
    // A selection that goes over a task takes its words alone.
    '& .zezar-task-meta ::selection': { color: 'currentColor', backgroundColor: 'transparent' },
    '& .zezar-task-meta .zezar-task-promote': {
      color: accentTextColor(theme),
      '@media (hover: hover)': { opacity: 0 },
    },
    // Only in the very item that the pointer or the keyboard is in, not in those around it.
    [`& li:hover:not(:has(li:hover)) ${PROMOTE}`]: { opacity: 1 },
    [`& li:focus-within:not(:has(li:focus-within)) ${PROMOTE}`]: { opacity: 1 },
    '& .zezar-task-dot': colorDotSx(6),
    '& .zezar-task-badge .is-overdue': { color: palette.error.main },
    '& .zezar-task-meta .zezar-task-badge.is-missing': { color: palette.text.disabled },
    '& .zezar-task-link-icon': {
      flexShrink: 0,
      width: '14px',
      height: '14px',
      opacity: 0.7,
      backgroundColor: 'currentColor',
      mask: `url("data:image/svg+xml,${LINK_GLYPH}") center / contain no-repeat`,
    },
  };
}

/** Task lists of rendered Markdown, for the element that holds the text. */
export function markdownTaskListSx(theme: Theme): CSSObject {
  return {
    '& .contains-task-list': { paddingLeft: '1.7em' },
    // Other items of the same list keep their marks.
    '& .task-list-item': { position: 'relative', listStyle: 'none' },
    '& .task-list-checkbox': {
      position: 'absolute',
      left: '-1.7em',
      top: 0,
      display: 'inline-flex',
      alignItems: 'center',
      height: '1.6em',
    },
    '& .task-list-checkbox input': nativeCheckboxSx(theme),
    '& .task-list-item[data-checked="true"]': doneTextSx(theme),
    // A line through a text runs on through all blocks inside. It ends only at inline blocks.
    '& .task-list-item[data-checked="true"] .task-list-item': {
      display: 'inline-block',
      width: '100%',
      marginTop: 0, // inline blocks don't share their margins
      verticalAlign: 'top',
      '&:last-child': { marginBottom: 0 },
    },
    '& .task-list-item[data-checked="true"] .task-list-item[data-checked="false"]': {
      color: theme.palette.text.primary,
      textDecoration: 'none',
    },
    // Only tasks that are linked to a todo can be ticked here.
    '& .task-list-item:not([data-todo-ref]) > .task-list-checkbox, & .task-list-item:not([data-todo-ref]) > p > .task-list-checkbox':
      { pointerEvents: 'none' },
  };
}

function doneTextSx({ palette }: Theme): CSSObject {
  return {
    color: palette.text.secondary,
    textDecoration: 'line-through',
    textDecorationColor: alpha(palette.text.secondary, 0.6),
  };
}
