import Badge from '@mui/material/Badge';
import { InfoIcon } from '../../icons/controlIcons';
import { outlined } from '../../icons/createAppIcon';

/** The icon of the details, for a note that has todos. */
export function MarkedDetailsIcon() {
  return (
    <Badge
      variant="dot"
      color="error"
      overlap="circular"
      slotProps={{ badge: { sx: { minWidth: 6, height: 6 } } }}
    >
      <InfoIcon />
    </Badge>
  );
}

export const OutwardIcon = outlined('OutwardIcon', 'M6.5 17.5L17.5 6.5M8.5 6.5H17.5V15.5', 2.2);
