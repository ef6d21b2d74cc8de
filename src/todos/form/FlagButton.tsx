/*
 * Draws a toggle that keeps no state of its own: isOn comes from the owner, and a click reports
 * the opposite. The state goes into aria-pressed, which tells it to assistive technology and also
 * selects the styles for it.
 */
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { accentTextColor } from '../../theme/accentTextColor';

interface FlagButtonProps {
  readonly label: string;
  readonly icon: ReactNode;
  readonly color: 'primary' | 'error';
  readonly isOn: boolean;
  readonly onChange: (isOn: boolean) => void;
}

/** Whether a todo is important, or urgent. */
export function FlagButton({ label, icon, color, isOn, onChange }: FlagButtonProps) {
  return (
    <ButtonBase aria-pressed={isOn} onClick={() => onChange(!isOn)} sx={(theme) => flagSx(theme, color)}>
      {icon}
      {label}
    </ButtonBase>
  );
}

function flagSx(theme: Theme, color: FlagButtonProps['color']): CSSObject {
  const { palette, custom } = theme;
  const { main } = palette[color];
  const text = color === 'primary' ? accentTextColor(theme) : main;
  // The pressed rule has to stay after the one for hover. Both are equally specific, so the later
  // one wins, and a flag that is on keeps its tint under the pointer.
  return {
    flexShrink: 0,
    gap: '5px',
    height: '34px',
    padding: '0 12px 0 10px',
    borderRadius: '8px',
    fontSize: '13px',
    fontWeight: 500,
    color: palette.text.secondary,
    backgroundColor: custom.surface.control,
    transition: 'background-color 160ms ease, color 160ms ease',
    '& .MuiSvgIcon-root': { fontSize: '16px' },
    '&:hover': { backgroundColor: custom.surface.controlHover },
    '&:focus-visible': { outline: `2px solid ${alpha(main, 0.6)}` },
    '&[aria-pressed="true"]': { fontWeight: 700, color: text, backgroundColor: alpha(main, 0.13) },
  };
}
