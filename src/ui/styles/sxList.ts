import type { SxProps, Theme } from '@mui/material/styles';

type SxList = Extract<SxProps<Theme>, ReadonlyArray<unknown>>;

/** A caller's style as a list, to follow a control's own: `sx={[own, ...sxList(sx)]}`. */
export function sxList(sx: SxProps<Theme> | undefined): SxList {
  if (sx === undefined) return [];
  return isList(sx) ? sx : [sx];
}

function isList(sx: SxProps<Theme>): sx is SxList {
  return Array.isArray(sx);
}
