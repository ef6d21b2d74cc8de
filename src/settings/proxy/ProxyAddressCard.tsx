/*
 * Edits the host and port of the proxy without a copy of its own: each edit goes up through
 * onChange and comes back in config. Typed text stays in its field until the focus leaves, and
 * only then is an address split into its parts. A preset fills both fields at once, and the test
 * button gets the same config, so it tries what is on screen.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import TextField from '@mui/material/TextField';
import type { ChangeEvent } from 'react';
import { takeProxyApart } from '../../../common/takeProxyApart';
import type { ProxyConfig } from '../../../common/types/system/proxy';
import { useI18n } from '../../i18n/translate';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';
import { ProxyTestButton } from './ProxyTestButton';
import { PROXY_DEFAULTS } from './useProxySettings';

interface ProxyAddressCardProps {
  readonly config: ProxyConfig;
  /**
   * Takes just the fields that change; the owner merges them into its config.
   */
  readonly onChange: (changes: Partial<ProxyConfig>) => void;
}

/**
 * The port is also the key of its chip, so no two presets may share one.
 */
const PRESETS = [
  { label: 'proxy.clashPort', port: '7890' },
  { label: 'proxy.v2raynPort', port: '10809' },
  { label: 'proxy.shadowsocksPort', port: '1080' },
] as const;

export function ProxyAddressCard({ config, onChange }: ProxyAddressCardProps) {
  const { t } = useI18n();
  // Gives both fields the same behaviour; the name picks the value to read, the default to show
  // when empty, and the property to write.
  const field = (name: 'host' | 'port') =>
    ({
      size: 'small',
      value: config[name],
      placeholder: PROXY_DEFAULTS[name],
      disabled: !config.enabled,
      autoComplete: 'off',
      spellCheck: false,
      onChange: (event: ChangeEvent<HTMLInputElement>) => onChange({ [name]: event.target.value.trim() }),
      onBlur: () => onChange(takeProxyApart(config)),
    }) as const;
  return (
    <SettingsCard>
      <CardTitle component="h3">{t('proxy.hostAddress')}</CardTitle>
      <Caption>{t('proxy.hostAddressDesc')}</Caption>
      <Box sx={{ display: 'flex', gap: '16px', marginY: '16px' }}>
        <TextField {...field('host')} label={t('proxy.hostAddress')} sx={{ flex: 1 }} />
        <TextField {...field('port')} label={t('proxy.port')} sx={{ width: '110px' }} />
      </Box>
      <Caption component="h4" sx={{ fontWeight: 600 }}>
        {t('proxy.commonConfigs')}
      </Caption>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px', marginTop: '8px' }}>
        {PRESETS.map(({ label, port }) => (
          <Chip
            key={port}
            size="small"
            variant="outlined"
            label={t(label)}
            onClick={() => onChange({ host: '127.0.0.1', port })}
          />
        ))}
        <ProxyTestButton config={config} />
      </Box>
    </SettingsCard>
  );
}
