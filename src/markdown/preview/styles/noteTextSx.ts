import type { CSSObject, Theme } from '@mui/material/styles';
import { blockSx } from './blockSx';
import { boxSx } from './boxSx';
import { codeColorSx } from './codeColorSx';
import { fileSx } from './fileSx';
import { inlineSx } from './inlineSx';

export const LINE_HEIGHT = 1.75;
export const NOTE_PADDING = { top: '20px', side: '28px' } as const;

/** How the text of a note looks, in the preview and in the rich-text editor. */
export function noteTextSx(theme: Theme): CSSObject {
  return {
    fontSize: 'var(--zezar-editor-font-size, 1rem)',
    lineHeight: LINE_HEIGHT,
    color: theme.palette.text.primary,
    overflowWrap: 'anywhere',
    userSelect: 'text',
    ...blockSx(theme),
    ...inlineSx(theme),
    ...boxSx(theme),
    ...fileSx(theme),
    ...codeColorSx(theme),
  };
}
