/*
 * Draws the scrolling list and the rows that both steps of the insert dialog choose from.
 * ChoiceList caps its height and scrolls, and ChoiceRow keeps no state: the caller says which row
 * is selected and what a click does.
 */
import Box from '@mui/material/Box';
import ListItemButton, { type ListItemButtonProps } from '@mui/material/ListItemButton';
import ListItemText from '@mui/material/ListItemText';
import type { ReactNode } from 'react';
import { CheckIcon } from '../../icons/actionIcons';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';

interface ChoiceRowProps
  extends Pick<ListItemButtonProps, 'selected' | 'disabled' | 'onClick' | 'onDoubleClick'> {
  readonly icon?: ReactNode;
  readonly name: string;
  readonly details?: string;
}

/**
 * Whatever is not taken out by name goes to the button as it stands. A row without `selected` gets
 * no aria-pressed at all, so plain action rows are not announced as toggles.
 */
export function ChoiceRow({ icon, name, details, ...row }: ChoiceRowProps) {
  return (
    <ListItemButton {...row} dense aria-pressed={row.selected} sx={rowSx}>
      {icon}
      <ListItemText
        primary={name}
        secondary={details}
        slotProps={{ primary: { noWrap: true, sx: { fontWeight: 600 } }, secondary: { noWrap: true } }}
      />
      {row.selected && <CheckIcon />}
    </ListItemButton>
  );
}

export function ChoiceList({ children }: { readonly children: ReactNode }) {
  return <Box sx={{ ...thinScrollbarSx, maxHeight: '300px', marginBlock: '8px' }}>{children}</Box>;
}

const rowSx = {
  gap: '12px',
  margin: '2px 0',
  padding: '4px 12px',
  '& .MuiSvgIcon-root': { fontSize: '20px', color: 'iconAccent' },
} as const;
