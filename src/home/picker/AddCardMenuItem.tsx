/*
 * Draws one row of the card picker: an optional icon, the name, an optional description, and a
 * mark at the end. isAdded turns the plus into a check and disables the button, so that a card
 * can't be added twice from the same row.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { ComponentType } from 'react';
import { CheckIcon } from '../../icons/actionIcons';
import { PlusIcon } from '../../icons/controlIcons';
import { oneLineSx, smallSx } from '../card/pieces';

export interface AddCardMenuItemProps {
  readonly icon?: ComponentType;
  readonly name: string;
  readonly description?: string;
  /**
   * Left out counts as not added: the row can be clicked and shows the plus.
   */
  readonly isAdded?: boolean;
  readonly onAdd: () => void;
}

export function AddCardMenuItem({ icon: Icon, name, description, isAdded, onAdd }: AddCardMenuItemProps) {
  return (
    <ButtonBase aria-label={`添加「${name}」`} disabled={isAdded} onClick={onAdd} sx={itemSx}>
      {Icon && <Icon />}
      <Box component="span" sx={{ flex: 1, minWidth: 0, display: 'grid', lineHeight: 1.5 }}>
        <Box component="span" sx={oneLineSx}>
          {name}
        </Box>
        {description && (
          <Box component="span" sx={{ ...oneLineSx, ...smallSx }}>
            {description}
          </Box>
        )}
      </Box>
      {isAdded ? <CheckIcon /> : <PlusIcon />}
    </ButtonBase>
  );
}

/**
 * The mark is the last svg of the row with or without a leading icon, so on hover only the mark
 * takes the accent colour.
 */
const itemSx = {
  width: '100%',
  minHeight: '40px',
  gap: '10px',
  padding: '5px 10px',
  borderRadius: '8px',
  fontSize: '13.5px',
  textAlign: 'left',
  '& > svg': { fontSize: '17px', color: 'text.secondary' },
  '&:hover': { backgroundColor: 'action.hover', '& > svg:last-of-type': { color: 'iconAccent' } },
} as const;
