/*
 * Centres an icon in a small rounded tile of fixed size, which doesn't shrink when the flex row
 * around it gets narrow.
 */
import Box from '@mui/material/Box';
import type { AppIcon } from '../../icons/createAppIcon';

export function IconTile({ icon: Icon }: { readonly icon: AppIcon }) {
  return (
    <Box
      sx={{
        display: 'grid',
        placeItems: 'center',
        flex: 'none',
        width: '34px',
        height: '34px',
        borderRadius: '10px',
        color: 'text.secondary',
        backgroundColor: 'action.hover',
      }}
    >
      <Icon sx={{ fontSize: '19px' }} />
    </Box>
  );
}
