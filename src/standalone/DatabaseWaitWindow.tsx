import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useI18n } from '../i18n/translate';
import { Screen } from './screens';

interface DatabaseWaitWindowProps {
  readonly reason: 'databaseWait' | 'takeoverWait';
}

/** All that there is to see while something keeps the program from starting. */
export function DatabaseWaitWindow({ reason }: DatabaseWaitWindowProps) {
  const { t } = useI18n();
  return (
    <Screen>
      <CircularProgress size={28} />
      <Typography variant="body2">{t(`windows.${reason}`)}</Typography>
    </Screen>
  );
}
