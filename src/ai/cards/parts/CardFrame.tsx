import Box from '@mui/material/Box';
import { alpha, type Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { cardHeader } from '../cardKinds';
import type { CardProps } from '../cardProps';

interface CardFrameProps extends Pick<CardProps, 'action' | 'compact'> {
  /** In place of the tool's own. */
  readonly label?: string;
  /** At the right end of the header. */
  readonly state?: ReactNode;
  readonly isFailed?: boolean;
  /** Screen readers tell how its body changes. */
  readonly isLive?: boolean;
  /** At the left end of the footer. */
  readonly aside?: ReactNode;
  readonly buttons?: ReactNode;
  readonly children: ReactNode;
}

/** The same for every card and row, so that they line up and keep their width from state to state. */
export const CARD_WIDTH = { boxSizing: 'border-box', width: 480, maxWidth: '100%' } as const;

export function CardFrame(props: CardFrameProps) {
  const { action, compact, state, isFailed, isLive, aside, buttons, children } = props;
  const { Icon, label: toolLabel } = cardHeader(action);
  const label = props.label ?? toolLabel;
  return (
    <Box role="group" aria-label={label} sx={[frameSx, !!compact && compactSx, !!isFailed && failedSx]}>
      <Box sx={headerSx}>
        <Icon color="primary" sx={{ fontSize: 16 }} />
        <b>{label}</b>
        {state}
      </Box>
      <Box aria-live={isLive ? 'polite' : undefined} sx={bodySx}>
        {children}
      </Box>
      {(aside || buttons) && (
        <Box sx={footerSx}>
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', margin: '0 auto 0 -6px' }}>
            {aside}
          </Box>
          {/* Where there is no room beside the rest, they move to the next line together. */}
          <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: '4px' }}>
            {buttons}
          </Box>
        </Box>
      )}
    </Box>
  );
}

const frameSx = {
  ...CARD_WIDTH,
  display: 'flex',
  flexDirection: 'column',
  gap: '8px',
  padding: '12px 14px',
  border: '1px solid',
  borderColor: 'divider',
  borderRadius: '12px',
  backgroundColor: 'background.paper',
  color: 'text.primary',
  fontSize: '14px',
  lineHeight: 1.55,
  overflowWrap: 'anywhere',
} as const;

const compactSx = { gap: '6px', padding: '10px 12px', fontSize: '13px' };

const failedSx = ({ palette }: Theme) => ({ borderColor: alpha(palette.error.main, 0.55) });

const headerSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  color: 'text.secondary',
  fontSize: '12px',
  fontVariantNumeric: 'tabular-nums',
  whiteSpace: 'nowrap',
  '& > b': { flex: 1, overflow: 'hidden', textOverflow: 'ellipsis', fontWeight: 600 },
} as const;

const bodySx = {
  display: 'flex',
  flexDirection: 'column',
  gap: '6px',
  userSelect: 'text',
  '&:empty': { display: 'none' },
} as const;

const footerSx = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'flex-end',
  gap: '4px',
  marginTop: '2px',
} as const;
