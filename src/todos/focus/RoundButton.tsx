/*
 * Draws a round icon button of 72px in one of three tones, filled or lightly tinted. The label is
 * both its accessible name and its tooltip.
 */
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';

interface RoundButtonProps extends Omit<IconButtonProps, 'color' | 'sx'> {
  readonly label: string;
  readonly tone: 'primary' | 'success' | 'plain';
  readonly isFilled?: boolean;
}

export function RoundButton({ label, tone, isFilled = false, ...props }: RoundButtonProps) {
  return (
    <IconButton aria-label={label} title={label} {...props} sx={(theme) => buttonSx(theme, tone, isFilled)} />
  );
}

/**
 * "plain" is no palette entry, so it takes the secondary text colour. Without touchAction 'none'
 * the browser could turn a long touch into a pan and cancel the pointer, which ends a hold in
 * HoldButton.
 */
function buttonSx({ palette }: Theme, tone: RoundButtonProps['tone'], isFilled: boolean): CSSObject {
  const color = tone === 'plain' ? palette.text.secondary : palette[tone].main;
  return {
    width: '72px',
    height: '72px',
    borderRadius: '50%',
    color: isFilled ? palette.getContrastText(color) : color,
    backgroundColor: isFilled ? color : alpha(color, 0.11),
    touchAction: 'none',
    '& .MuiSvgIcon-root': { fontSize: '30px' },
    '&:hover': { backgroundColor: alpha(color, isFilled ? 0.88 : 0.18) },
    '&:focus-visible': { outlineOffset: '3px' },
    '&.Mui-disabled': { backgroundColor: palette.action.disabledBackground },
  };
}
