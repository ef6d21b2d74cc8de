/*
 * Draws a small chip with the label in an ink made from the colour and the theme, on a 12% tint of
 * that colour.
 */
import Chip from '@mui/material/Chip';
import { alpha, useTheme } from '@mui/material/styles';
import { priorityInk } from '../shared/priorityInk';

export function PriorityChip({ label, color }: { readonly label: string; readonly color: string }) {
  const ink = priorityInk(color, useTheme());
  return <Chip size="small" label={label} style={{ color: ink, backgroundColor: alpha(color, 0.12) }} />;
}
