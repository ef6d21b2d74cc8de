import type { CSSObject, Theme } from '@mui/material/styles';

/** The box around a whiteboard or a widget in the text. */
export function embedFrameSx(isHighlighted: boolean) {
  return ({ custom, palette }: Theme): CSSObject => ({
    boxSizing: 'border-box',
    marginBottom: '1em',
    overflow: 'hidden',
    borderRadius: `${custom.radius.md}px`,
    border: `1px solid ${isHighlighted ? palette.primary.main : custom.surface.strongBorder}`,
    lineHeight: 'normal',
    userSelect: 'none',
  });
}

export const embedBarSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  padding: '4px 6px 4px 8px',
  borderBottom: '1px solid',
  borderColor: 'divider',
  // The editor leaves a press alone only when it hits the button itself.
  '& button > *': { pointerEvents: 'none' },
} as const;
