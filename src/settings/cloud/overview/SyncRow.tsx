/*
 * Draws one kind of data: its icon and state, the service that carries it, the switch and the way
 * to the service's settings. It holds no state: the row comes from the parent, clicks go back
 * through the callbacks, and a change shows only when a new row arrives.
 */
import Box from '@mui/material/Box';
import Switch from '@mui/material/Switch';
import { ZezarSettingsIcon } from '../../../icons/appIcons';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { settingRowSx } from '../../../ui/styles/settings';
import { OptionSelect } from '../../shared/OptionSelect';
import { Caption, CardTitle } from '../../shared/texts';
import { IconTile } from '../IconTile';
import { syncRowStatus } from './syncRowStatus';
import { type ProviderId, type SyncCategoryRow, selectedProviderName } from './syncRows';

interface SyncRowProps {
  readonly row: SyncCategoryRow;
  /** Until then the row says nothing of its state. */
  readonly isLoaded: boolean;
  /**
   * Used only where there is more than one service to choose from, otherwise the name stands as
   * plain text.
   */
  readonly onChooseProvider: (provider: ProviderId) => void;
  /**
   * Gets no new value. The switch shows row.enabled and does not move by itself, so a refused
   * change leaves it as it was.
   */
  readonly onToggle: () => void;
  readonly onOpenSettings: () => void;
}

export function SyncRow({ row, isLoaded, onChooseProvider, onToggle, onOpenSettings }: SyncRowProps) {
  // Found even before loading, for the title of the settings button. The caption waits for
  // isLoaded.
  const providerName = selectedProviderName(row);
  return (
    <Box
      data-setting-label={row.name}
      sx={[settingRowSx, { flexWrap: 'wrap', gap: '12px', paddingY: '10px' }]}
    >
      <IconTile icon={row.icon} />
      <Box sx={{ flex: '1 1 110px' }}>
        <CardTitle>{row.name}</CardTitle>
        <Box sx={{ minHeight: '20px' }}>{isLoaded && <StatusLine row={row} />}</Box>
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', marginLeft: 'auto' }}>
        {row.availableProviders.length > 1 ? (
          <OptionSelect
            label={`${row.name}同步服务`}
            options={row.availableProviders.map(({ id, name }) => ({ value: id, label: name }))}
            value={row.selectedProvider}
            onChange={onChooseProvider}
          />
        ) : (
          <Caption>{isLoaded && providerName}</Caption>
        )}
        <Switch
          checked={row.enabled}
          disabled={row.controlDisabled}
          onChange={onToggle}
          slotProps={{ input: { role: 'switch', 'aria-label': `${row.name}参与同步` } }}
        />
        <CompactIconButton title={`${providerName}设置`} onClick={onOpenSettings}>
          <ZezarSettingsIcon />
        </CompactIconButton>
      </Box>
    </Box>
  );
}

function StatusLine({ row }: { readonly row: SyncCategoryRow }) {
  // The icon is renamed with a capital, because JSX takes a lower-case tag for an HTML element.
  const { icon: Icon, color, text } = syncRowStatus(row);
  return (
    <Caption sx={{ display: 'flex', alignItems: 'center', gap: '5px' }}>
      <Icon color={color} sx={{ fontSize: '15px' }} />
      {text}
    </Caption>
  );
}
