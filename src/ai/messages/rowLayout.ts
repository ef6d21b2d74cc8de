import { styled } from '@mui/material/styles';
import { stillForm } from '../../ui/styles/stillForm';

/** A message on the assistant's own page: its avatar, then a `Column`. The user's stands on the right. */
export const Row = styled('div')({
  position: 'relative',
  display: 'flex',
  gap: '10px',
  paddingBottom: '18px',
  animation: 'zezarAiRow 300ms ease',
  '@keyframes zezarAiRow': { from: { opacity: 0 } },
  ...stillForm(),
  '&[data-role="user"]': { flexDirection: 'row-reverse' },
});

export const Column = styled('div')({
  flex: '0 1 80%',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'flex-start',
  gap: '6px',
  minWidth: 0,
  '[data-role="user"] > &': { alignItems: 'flex-end' },
});
