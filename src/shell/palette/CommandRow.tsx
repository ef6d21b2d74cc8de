/*
 * Draws one command as an option of the listbox, with its icon, two lines of text and either its
 * key or the word Enter. A row that becomes selected scrolls itself into view, so whoever moves
 * the selection need not think of scrolling. The pointer changes nothing here directly; it reports
 * to the list's owner.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useEffect, useRef } from 'react';
import { inOneLine } from '../../../common/cutText';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import type { PaletteCommand } from './paletteCommand';
import { shortcutChipLabel } from './shortcutChipLabel';

interface CommandRowProps {
  readonly command: PaletteCommand;
  /**
   * An empty string counts as no key, just like undefined.
   */
  readonly shortcut: string | undefined;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
  readonly onRun: () => void;
}

/**
 * The row and the field's aria-activedescendant must agree on this id, so both take it from here.
 * Command roll of plugin dice gets zezar-palette-plugin-dice-roll.
 */
export const rowId = ({ id }: PaletteCommand) => `zezar-palette-${id}`;

export function CommandRow({ command, shortcut, isSelected, onSelect, onRun }: CommandRowProps) {
  const row = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!isSelected) return;
    // With nearest, a row that is already in full view stays put, so selecting by pointer does not
    // shift the list under it.
    row.current?.scrollIntoView({ block: 'nearest', behavior: prefersReducedMotion() ? 'auto' : 'smooth' });
  }, [isSelected]);

  return (
    <Box
      ref={row}
      id={rowId(command)}
      role="option"
      aria-selected={isSelected}
      // Not on entering: rows that scroll by beneath a resting pointer would take the selection from the keys.
      onMouseMove={onSelect}
      onClick={onRun}
      sx={rowSx}
    >
      {command.icon}
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography noWrap sx={{ fontSize: '14px', fontWeight: 500, lineHeight: 1.45 }}>
          {inOneLine(command.title)}
        </Typography>
        <Typography noWrap color="textSecondary" sx={{ fontSize: '12px', lineHeight: 1.45 }}>
          {command.description}
        </Typography>
      </Box>
      {shortcut ? (
        <Chip size="small" label={shortcutChipLabel(shortcut)} />
      ) : (
        <Typography variant="caption" color="textDisabled">
          Enter
        </Typography>
      )}
    </Box>
  );
}

/**
 * The highlight hangs on aria-selected, so what is seen and what is announced cannot differ. The
 * nested icon rule is more specific than the plain one and therefore wins on the selected row.
 */
const rowSx = ({ palette }: Theme) => ({
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  padding: '7px 10px',
  borderRadius: '10px',
  cursor: 'pointer',
  '& > .MuiSvgIcon-root': { fontSize: '20px', color: palette.text.secondary },
  '&[aria-selected="true"]': {
    backgroundColor: alpha(palette.primary.main, palette.mode === 'dark' ? 0.22 : 0.11),
    '& > .MuiSvgIcon-root': { color: palette.iconAccent },
  },
});
