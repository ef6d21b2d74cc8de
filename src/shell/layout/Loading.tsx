import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';

/** Stands in the place of a screen that is being loaded. Nothing flickers when that takes but a moment. */
export function Loading() {
  return (
    <Box sx={loadingSx}>
      <CircularProgress size={28} />
    </Box>
  );
}

const loadingSx = {
  height: '100%',
  display: 'grid',
  placeItems: 'center',
  animation: 'appear 200ms 400ms backwards',
  '@keyframes appear': { from: { opacity: 0 } },
} as const;
