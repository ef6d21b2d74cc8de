import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useI18n } from '../i18n/translate';
import { Screen } from './screens';

/** All that there is to see while another program keeps this one from starting. */
export function DatabaseWaitWindow() {
  const { t } = useI18n();
  return (
    <Screen>
      <CircularProgress size={28} />
      <Typography variant="body2">{t('windows.databaseWait')}</Typography>
    </Screen>
  );
}
