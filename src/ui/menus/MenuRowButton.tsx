/*
 * Lays out a full-width button as a start icon, a text that is cut off when too long, and an end
 * icon pushed to the far side. The caller's `sx` comes after the row's own styles and so wins over
 * them; other props go straight to the kit's button.
 */
import Box from '@mui/material/Box';
import ButtonBase, { type ButtonBaseProps } from '@mui/material/ButtonBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ellipsisSx } from '../styles/ellipsisSx';
import { sxList } from '../styles/sxList';

interface MenuRowButtonProps extends ButtonBaseProps {
  readonly startIcon?: ReactNode;
  readonly endIcon?: ReactNode;
}

/** A button that looks like a row of a menu. */
export function MenuRowButton({ startIcon, endIcon, sx, children, ...props }: MenuRowButtonProps) {
  return (
    <ButtonBase {...props} sx={[rowSx, ...sxList(sx)]}>
      {startIcon && <IconBox size={18}>{startIcon}</IconBox>}
      <Box component="span" sx={{ ...ellipsisSx }}>
        {children}
      </Box>
      {endIcon && (
        <IconBox size={16} sx={{ marginLeft: 'auto', opacity: 0.6 }}>
          {endIcon}
        </IconBox>
      )}
    </ButtonBase>
  );
}

interface IconBoxProps {
  readonly size: number;
  /**
   * Spread last, so it can replace the box's own styles.
   */
  readonly sx?: CSSObject;
  readonly children: ReactNode;
}

function IconBox({ size, sx, children }: IconBoxProps) {
  // Set on the box and on the kit's icons within it, since those bring a font size of their own
  // and wouldn't inherit this one.
  const fontSize = `${size}px`;
  return (
    <Box
      component="span"
      sx={{ display: 'inline-flex', flexShrink: 0, fontSize, '& .MuiSvgIcon-root': { fontSize }, ...sx }}
    >
      {children}
    </Box>
  );
}

function rowSx(theme: Theme): CSSObject {
  return {
    width: '100%',
    height: '34px',
    justifyContent: 'flex-start',
    gap: '8px',
    padding: '0 10px',
    borderRadius: '8px',
    fontSize: '13px',
    lineHeight: 1.4,
    textAlign: 'left',
    color: theme.palette.text.primary,
    backgroundColor: 'transparent',
    transition: 'background-color 160ms ease, color 160ms ease',
    '&:hover': { backgroundColor: theme.palette.action.hover },
    '&.Mui-disabled': { opacity: 0.65 },
  };
}
