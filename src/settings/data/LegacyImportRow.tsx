/*
 * Offers a button that starts the import and a dialog that shows its status and progress. All
 * state comes from `useLegacyImport`; this component derives from the progress whether the dialog
 * may be closed and how its button is labelled.
 */
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useI18n } from '../../i18n/translate';
import { ActionButton } from '../shared/ActionButton';
import { SettingRow } from '../shared/SettingRow';
import { useLegacyImport } from './useLegacyImport';

/** The import of what the program's first version exported, with its dialog. */
export function LegacyImportRow() {
  const { t } = useI18n();
  const { open, progress, status, close, importLegacyData } = useLegacyImport();
  // Strictly between the ends: at 40 the button is disabled and `onClose` is missing, so Escape
  // and a click outside do nothing either. At 0 and 100 the dialog can be closed. A failed import
  // must therefore not leave the progress in between, or the dialog would stay locked.
  const isBusy = progress > 0 && progress < 100;
  return (
    <>
      <SettingRow
        primary={t('settings.importLegacyData')}
        secondary={t('settings.importLegacyDataDesc')}
        action={<ActionButton onClick={importLegacyData}>{t('settings.importData')}</ActionButton>}
      />
      <Dialog open={open} fullWidth maxWidth="xs" onClose={isBusy ? undefined : close}>
        <DialogTitle>{t('dialog.importData')}</DialogTitle>
        <DialogContent>
          <Typography
            role="status"
            variant="body2"
            sx={{ marginBottom: '12px', overflowWrap: 'anywhere', whiteSpace: 'pre-line' }}
          >
            {status}
          </Typography>
          <LinearProgress variant="determinate" value={progress} aria-label={t('dialog.importData')} />
        </DialogContent>
        <DialogActions>
          <Button disabled={isBusy} onClick={close}>
            {t(progress === 100 ? 'dialog.done' : 'dialog.cancel')}
          </Button>
        </DialogActions>
      </Dialog>
    </>
  );
}
