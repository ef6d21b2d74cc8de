import Box, { type BoxProps } from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { sxList } from '../../ui/styles/sxList';

/** A quiet frame around what isn't a row: a state, a form, a figure. */
export function SettingsCard({ sx, ...box }: BoxProps) {
  return <Box {...box} sx={[cardSx, ...sxList(sx)]} />;
}

function cardSx({ palette }: Theme): CSSObject {
  return {
    padding: '16px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '12px',
    backgroundColor: alpha(palette.text.primary, 0.02),
  };
}
