import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { translate } from '../../i18n/translate';
import { settingRowSx } from '../../ui/styles/settings';
import { CardTitle } from './texts';

export interface SettingRowProps {
  /** The search finds the row only when this is plain text. */
  readonly primary: ReactNode;
  readonly secondary?: ReactNode;
  readonly action?: ReactNode;
  /** Only dims the row: the caller disables the control. */
  readonly disabled?: boolean;
  /** This computer can't do it: the row is dimmed and says so. The caller disables the control. */
  readonly unsupported?: boolean;
  /** What is too wide for the right side stands below the texts. */
  readonly children?: ReactNode;
}

/** One setting: what it is at the left, its control at the right. */
export function SettingRow({ primary, secondary, action, disabled, unsupported, children }: SettingRowProps) {
  const explanation = unsupported ? translate('settings.notAvailable') : secondary;
  const isDimmed = disabled || unsupported;
  return (
    <Box
      data-setting-label={typeof primary === 'string' ? primary : undefined}
      sx={[settingRowSx, { flexWrap: 'wrap', rowGap: '10px', opacity: isDimmed ? 0.45 : 1 }]}
    >
      <Box sx={{ flex: '1 1 160px', minWidth: 0, overflowWrap: 'anywhere' }}>
        <CardTitle component="div">{primary}</CardTitle>
        {explanation && (
          <Typography
            component="div"
            variant="caption"
            color={isDimmed ? 'textPrimary' : 'textSecondary'} // mostly says why, and has to stay legible
            sx={{ marginTop: '2px' }}
          >
            {explanation}
          </Typography>
        )}
      </Box>
      {action && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px', maxWidth: '100%' }}>
          {action}
        </Box>
      )}
      {children && <Box sx={{ flexBasis: '100%', minWidth: 0 }}>{children}</Box>}
    </Box>
  );
}
