/*
 * Lays out one filter as a titled section: a heading line with an optional icon, an extra element
 * and a clear button, then the choices passed as children. It holds no selection itself; the
 * caller passes in what is selected and does the clearing. The two style objects at the end are
 * shared by the filters, so that their chips and panels are spaced alike.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { accentTextColor } from '../../theme/accentTextColor';
import { thinScrollbarSx } from '../styles/scrollbars';

export interface FilterSectionProps {
  /**
   * Names the section for screen readers as well, and goes into the clear button's label, which
   * tells the buttons of several sections apart.
   */
  readonly title: string;
  /** Before the title. */
  readonly icon?: ReactNode;
  readonly sx?: SxProps<Theme>;
  /**
   * Just its length matters here: the clear button is there while the list isn't empty.
   */
  readonly selectedItems?: readonly string[];
  /**
   * Without it there is no clear button, whatever is selected.
   */
  readonly onClearAll?: () => void;
  /** At the right end of the title's line. */
  readonly aside?: ReactNode;
  readonly children: ReactNode;
}

/** The choices of one filter, with a button that takes them back. */
export function FilterSection({
  title,
  icon,
  sx,
  selectedItems = [],
  onClearAll,
  aside,
  children,
}: FilterSectionProps) {
  return (
    <Box component="section" aria-label={title} sx={sx}>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          justifyContent: 'space-between',
          height: '20px',
          marginBottom: '8px',
          fontSize: '12px',
          fontWeight: 600,
          color: 'text.secondary',
        }}
      >
        <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: '6px' }}>
          {icon}
          {title}
        </Box>
        {aside}
        {selectedItems.length > 0 && onClearAll && (
          <ButtonBase
            aria-label={`清除「${title}」的筛选`}
            onClick={onClearAll}
            sx={{ padding: '1px 6px', borderRadius: '6px', fontSize: '12px', color: accentTextColor }}
          >
            清除
          </ButtonBase>
        )}
      </Box>
      {children}
    </Box>
  );
}

/** Chips wrap where the section ends. */
export const chipRowSx = { display: 'flex', flexWrap: 'wrap', gap: '6px' } as const;

/** Sections below each other, filling the sidebar. */
export const filterPanelSx = {
  ...thinScrollbarSx,
  display: 'flex',
  flexDirection: 'column',
  gap: '18px',
  boxSizing: 'border-box',
  height: '100%',
  padding: '14px',
} as const;
