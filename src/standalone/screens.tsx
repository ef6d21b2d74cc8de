/*
 * Draws the centred screens that a window shows while it loads or when it can't start. Both hand
 * their content to Screen, which does the layout with one shared style.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { appearLateSx } from '../ui/styles/appearLateSx';

/** Nothing flickers when the window is there in a moment. */
export function LoadingScreen() {
  return (
    <Screen isDelayed>
      <CircularProgress size={28} />
      <Typography variant="body2">正在加载独立窗口...</Typography>
    </Screen>
  );
}

interface FailureScreenProps {
  readonly title: string;
  readonly message: string;
  readonly hint?: string;
}

export function FailureScreen({ title, message, hint }: FailureScreenProps) {
  return (
    <Screen>
      <Typography variant="h6" component="h1" color="error">
        {title}
      </Typography>
      <Typography variant="body2" color="textPrimary">
        {message}
      </Typography>
      {hint && <Typography variant="body2">{hint}</Typography>}
    </Screen>
  );
}

export function Screen({
  isDelayed = false,
  children,
}: {
  readonly isDelayed?: boolean;
  readonly children: ReactNode;
}) {
  // MUI applies the entries of an sx array in order, so appearLateSx wins where both set a
  // property, and a false entry is ignored.
  return <Box sx={[screenSx, isDelayed && appearLateSx]}>{children}</Box>;
}

/**
 * The colour is inherited by texts that set none of their own, such as the hint of a failure.
 */
const screenSx = {
  flex: 1,
  height: '100%',
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: '10px',
  padding: '24px',
  textAlign: 'center',
  color: 'text.secondary',
} as const;
