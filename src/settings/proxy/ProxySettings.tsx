/*
 * Shows whether a proxy is in use and lets the user switch it, edit its address and read some
 * advice. useProxySettings owns the edited config; the switch and the address card both send their
 * edits to its change function, which updates the screen at once and saves after a pause. Edits
 * from the two places within that pause therefore go out as one save.
 */
import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { takeProxyApart } from '../../../common/takeProxyApart';
import { useI18n } from '../../i18n/translate';
import { ErrorIcon, SuccessIcon } from '../../icons/controlIcons';
import { SettingRow } from '../shared/SettingRow';
import { SettingsCard } from '../shared/SettingsCard';
import { SwitchRow } from '../shared/SwitchRow';
import { CardTitle } from '../shared/texts';
import { ProxyAddressCard } from './ProxyAddressCard';
import { useProxySettings } from './useProxySettings';

/** Whether the core's requests leave through a proxy, and through which. */
export function ProxySettings() {
  const { t } = useI18n();
  const { config, change } = useProxySettings();
  // Only the status line and the switch use the parts. The address card gets the config as typed,
  // or a pasted address would be split in its field before the focus leaves it.
  const { enabled, protocol, host, port } = takeProxyApart(config);
  // With returnObjects the translation comes as a list of lines and not as one text, so each can
  // get its number or bullet.
  const steps = t('proxy.usageInstructionsList', { returnObjects: true });
  const notes = t('proxy.importantNotesList', { returnObjects: true });
  return (
    <Stack spacing="12px">
      <SettingsCard data-setting-label="网络代理" sx={{ paddingY: '2px' }}>
        <SettingRow
          primary={t('proxy.proxyStatus')}
          secondary={
            enabled
              ? t('proxy.enabledWithUrl', { url: `${protocol}://${host}:${port}` })
              : t('proxy.disabled')
          }
          action={
            enabled ? (
              <SuccessIcon color="success" fontSize="small" />
            ) : (
              <ErrorIcon color="disabled" fontSize="small" />
            )
          }
        />
        <SwitchRow
          primary={t('proxy.enableProxy')}
          secondary={t('proxy.enableProxyDesc')}
          checked={enabled}
          onChange={(isOn) => change({ enabled: isOn })}
        />
      </SettingsCard>
      <ProxyAddressCard config={config} onChange={change} />
      <Alert severity="info" role="note">
        <Stack spacing="12px">
          <Advice
            title={t('proxy.usageInstructions')}
            lines={steps.map((step, index) => `${index + 1}. ${step}`)}
          />
          <Advice title={t('proxy.importantNotes')} lines={notes.map((note) => `• ${note}`)} />
        </Stack>
      </Alert>
    </Stack>
  );
}

/**
 * Each line is its own key, so the lines of one list must differ. The numbers see to that for the
 * steps; the notes rely on their wording.
 */
function Advice({ title, lines }: { readonly title: string; readonly lines: readonly string[] }) {
  return (
    <div>
      <CardTitle component="h4" sx={{ marginBottom: '2px' }}>
        {title}
      </CardTitle>
      {lines.map((line) => (
        <Typography key={line} component="p" variant="caption">
          {line}
        </Typography>
      ))}
    </div>
  );
}
