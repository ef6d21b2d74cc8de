import type { Components, Theme } from '@mui/material/styles';
import type { SurfaceTokens } from '../surfaceTokens';

/** What the kit's components are drawn with. */
export interface LookInput {
  readonly isDark: boolean;
  readonly primary: string;
  readonly surface: SurfaceTokens;
}

export type KitComponents = Components<Theme>;
