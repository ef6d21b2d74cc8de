import { styled } from '@mui/material/styles';

/** Names a part of a todo's form or dialog. */
export const Caption = styled('div')(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  marginBottom: '6px',
  fontSize: '12px',
  fontWeight: 600,
  color: theme.palette.text.secondary,
}));
