/*
 * Shows a card whose heading is a button that unfolds the content below it. The title is also set
 * as data-setting-label, the mark by which a row of the settings carries its name.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Collapse from '@mui/material/Collapse';
import { alpha } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';
import { ChevronDownIcon } from '../../icons/controlIcons';
import { SettingsCard } from './SettingsCard';
import { Caption, CardTitle } from './texts';

interface FoldedCardProps {
  readonly title: string;
  readonly caption?: string;
  readonly danger?: boolean;
  readonly children: ReactNode;
}

/** A card that shows only its heading until that is pressed. */
export function FoldedCard({ title, caption, danger = false, children }: FoldedCardProps) {
  // Kept here alone, so the card is folded again whenever it is mounted anew. Folding also
  // unmounts the children once the transition ends, and state they hold themselves is lost.
  const [isOpen, setOpen] = useState(false);
  return (
    <SettingsCard
      data-setting-label={title}
      sx={[{ padding: 0 }, danger && (({ palette }) => ({ borderColor: alpha(palette.error.main, 0.4) }))]}
    >
      <ButtonBase aria-expanded={isOpen} onClick={() => setOpen(!isOpen)} sx={headingSx}>
        <Box component="span" sx={{ display: 'grid', gap: '2px' }}>
          <CardTitle component="span" color={danger ? 'error' : undefined}>
            {title}
          </CardTitle>
          {caption && <Caption>{caption}</Caption>}
        </Box>
        <ChevronDownIcon fontSize="small" color="action" sx={{ rotate: isOpen ? '180deg' : '0deg' }} />
      </ButtonBase>
      <Collapse in={isOpen} unmountOnExit sx={{ paddingX: '16px' }}>
        {children}
      </Collapse>
    </SettingsCard>
  );
}

/**
 * The card gives up its own padding so that the hover colour fills the heading up to the frame.
 * The radius of 11px is the card's 12px less its border of 1px.
 */
const headingSx = {
  width: '100%',
  justifyContent: 'space-between',
  padding: '14px 16px',
  borderRadius: '11px',
  textAlign: 'left',
  '&:hover, &.Mui-focusVisible': { backgroundColor: 'action.hover' },
} as const;
