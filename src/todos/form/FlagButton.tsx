import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';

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

function flagSx({ palette, custom }: Theme, color: FlagButtonProps['color']): CSSObject {
  const { main } = palette[color];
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
    '&[aria-pressed="true"]': { fontWeight: 700, color: main, backgroundColor: alpha(main, 0.13) },
  };
}
