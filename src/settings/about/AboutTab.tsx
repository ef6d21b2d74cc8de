import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import { useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useI18n } from '../../i18n/translate';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { CopyIcon } from '../../icons/listIcons';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { HELP_ADDRESSES, isReservedAddress, openAddress } from '../shared/helpAddresses';
import { useSettingsPage } from '../shared/useSettingsPage';
import darkPicture from './about_darkmode.png';
import lightPicture from './about_lightmode.png';
import { copyDebugInfo } from './copyDebugInfo';
import { OpenSourceLicenses } from './licenses/OpenSourceLicenses';
import { UpdateStatusCard } from './UpdateStatusCard';

export function AboutTab() {
  const { t } = useI18n();
  const page = useSettingsPage();
  const isDark = useTheme().palette.mode === 'dark';
  return (
    <Box
      sx={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        gap: '16px',
        textAlign: 'center',
      }}
    >
      <img src={isDark ? darkPicture : lightPicture} alt="Zezar" width={240} height={120} draggable={false} />
      <Updates />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '8px' }}>
        <Button size="small" variant="outlined" startIcon={<CopyIcon />} onClick={() => copyDebugInfo(page)}>
          {t('about.copyDebugInfo')}
        </Button>
        <Button
          size="small"
          variant="outlined"
          startIcon={<OpenWindowIcon />}
          disabled={isReservedAddress(HELP_ADDRESSES.repository)}
          onClick={() => openAddress(HELP_ADDRESSES.repository)}
        >
          {t('about.githubRepo')}
        </Button>
      </Box>
      <Typography variant="caption" color="textSecondary">
        {t('about.copyright')}
      </Typography>
      <Divider flexItem sx={{ marginY: '8px' }} />
      <div>
        <Typography component="h3" sx={{ fontSize: '14px', fontWeight: 600 }}>
          {t('about.openSourceLicenses')}
        </Typography>
        <Typography variant="caption" color="textSecondary">
          {t('about.openSourceDesc')}
        </Typography>
      </div>
      <OpenSourceLicenses />
    </Box>
  );
}

function Updates() {
  const { savePref } = useSettingsPage();
  const version = useStore((state) => state.appVersion);
  const info = useStore((state) => state.appUpdateInfo);
  const isStoreBuild = useStore((state) => state.appDistribution === 'microsoft-store');
  const autoCheck = usePrefsStore((state) => state.autoCheckUpdates !== false);
  return (
    <UpdateStatusCard
      version={version}
      info={info}
      managedByStore={isStoreBuild}
      autoCheck={autoCheck}
      onAutoCheckChange={(isOn) => savePref('autoCheckUpdates', isOn)}
      onCheck={() => useStore.getState().checkForUpdates({ silent: false })}
    />
  );
}
