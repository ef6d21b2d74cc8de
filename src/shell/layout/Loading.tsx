import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import { appearLateSx } from '../../ui/styles/appearLateSx';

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
  ...appearLateSx,
} as const;
