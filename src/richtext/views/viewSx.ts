import { alpha, type CSSObject, keyframes, type Theme } from '@mui/material/styles';

const bareButton: CSSObject = { border: 'none', backgroundColor: 'transparent', cursor: 'pointer' };

/** Most images are there before anything needs to say that they are loading. */
const showLate = keyframes({ from: { visibility: 'hidden' } });
const comeLate = keyframes({ from: { display: 'none' } });

/** What formulas, files and code have in the editor beyond their look in the preview. */
export function viewSx(theme: Theme): CSSObject {
  return { ...mathSx(theme), ...mediaSx(theme), ...codeSx(theme) };
}

function mathSx({ palette, custom }: Theme): CSSObject {
  return {
    '& .math-node': { borderRadius: '4px', '&:hover': { backgroundColor: custom.surface.hover } },
    '& .math-node > span': { cursor: 'pointer', outline: 'none' },
    '& .math-block > span': { display: 'block', minHeight: '1.5em', paddingBlock: '0.2em' },
    '& :is(.math-selected, .math-node:focus-within)': { backgroundColor: alpha(palette.primary.main, 0.12) },
  };
}

function mediaSx({ palette, custom }: Theme): CSSObject {
  return {
    '& .media-node': { marginBottom: '0.85em' },
    // The frame goes around what is seen, not around its whole row.
    '& .node-image.ProseMirror-selectednode[draggable]': { outline: 'none' },
    '& .ProseMirror-selectednode > .media-node > *': {
      outline: `2px solid ${alpha(palette.primary.main, 0.5)}`,
      outlineOffset: '2px',
    },
    '& .media-loading': {
      animation: `${showLate} 1ms 400ms backwards`,
      display: 'grid',
      placeItems: 'center',
      maxWidth: '100%',
      height: '80px',
      margin: '0.6em auto',
      overflow: 'hidden',
      borderRadius: `${custom.radius.sm}px`,
      fontSize: '13px',
      color: palette.text.secondary,
      backgroundColor: custom.surface.inset,
    },
    // One of unknown size would move the text below twice.
    '& .media-loading:not([style])': { animationName: `${comeLate}` },
    // The editor leaves a press alone only when it hits the button itself.
    '& .media-node button > *': { pointerEvents: 'none' },
    '& :is(.markdown-audio-play, .media-transcribe)': { display: 'grid', placeItems: 'center' },
    '& .media-node svg': { fontSize: '18px' },
    '& .media-transcribe': {
      ...bareButton,
      padding: '5px',
      marginRight: '-6px',
      borderRadius: '8px',
      color: palette.text.secondary,
      '&:hover': { backgroundColor: custom.surface.hover },
      '&[data-status="loading"]': { opacity: 0.4, cursor: 'default' },
      '&[data-status="done"]': { color: palette.success.main },
      '&[data-status="error"]': { color: palette.error.main },
    },
  };
}

function codeSx({ palette, typography }: Theme): CSSObject {
  return {
    '& .wysiwyg-code-block': { position: 'relative', '& > code': { display: 'block' } },
    '& .code-language': {
      ...bareButton,
      position: 'absolute',
      top: 0,
      right: '4px',
      padding: '0 6px',
      fontFamily: typography.fontFamily,
      fontSize: '11px',
      lineHeight: '18px',
      color: palette.text.secondary,
      opacity: 0.7,
      userSelect: 'none',
      '&:enabled::after': { content: '" ▾"' },
      '&:enabled:hover, &[aria-expanded="true"]': { opacity: 1 },
      '&:disabled': { cursor: 'default' },
    },
  };
}
