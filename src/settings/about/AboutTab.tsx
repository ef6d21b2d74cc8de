/*
 * Draws the about page: picture, update card, buttons for the debug info and the repository, and
 * the licences. `AboutTab` itself follows the language, the theme and the settings page. What
 * concerns updates is read from the stores in `Updates`, which hands plain values and callbacks to
 * the card, so the card needs no store of its own.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import { useTheme } from '@mui/material/styles';
import { useI18n } from '../../i18n/translate';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { CopyIcon } from '../../icons/listIcons';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { ActionButton } from '../shared/ActionButton';
import { HELP_ADDRESSES, isReservedAddress, openAddress } from '../shared/helpAddresses';
import { Caption, CardTitle } from '../shared/texts';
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
  // The column centres its children, which would leave the divider without a width; `flexItem`
  // stretches it across. The repository button is disabled as long as its address counts as
  // reserved.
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
        <ActionButton startIcon={<CopyIcon />} onClick={() => copyDebugInfo(page)}>
          {t('about.copyDebugInfo')}
        </ActionButton>
        <ActionButton
          startIcon={<OpenWindowIcon />}
          disabled={isReservedAddress(HELP_ADDRESSES.repository)}
          onClick={() => openAddress(HELP_ADDRESSES.repository)}
        >
          {t('about.githubRepo')}
        </ActionButton>
      </Box>
      <Caption>{t('about.copyright')}</Caption>
      <Divider flexItem sx={{ marginY: '8px' }} />
      <div>
        <CardTitle component="h3">{t('about.openSourceLicenses')}</CardTitle>
        <Caption>{t('about.openSourceDesc')}</Caption>
      </div>
      <OpenSourceLicenses />
    </Box>
  );
}

/**
 * Kept apart so that a change in the update state, as during a check, redraws the card and not the
 * page with its licences.
 */
function Updates() {
  const { savePref } = useSettingsPage();
  const version = useStore((state) => state.appVersion);
  const info = useStore((state) => state.appUpdateInfo);
  const isStoreBuild = useStore((state) => state.appDistribution === 'microsoft-store');
  // A preference that is not set counts as on; only a stored false turns the check off.
  const autoCheck = usePrefsStore((state) => state.autoCheckUpdates !== false);
  // The switch saves through the settings page, while the button takes the check from the store at
  // the moment of the click.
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
