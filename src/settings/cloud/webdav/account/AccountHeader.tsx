/*
 * Draws the top card of a stored account: its initial, name, address and running state, with
 * buttons to pause or resume and to disconnect. It keeps no state and passes each click to the
 * handlers, while `loading` blocks both buttons.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { ActionButton } from '../../../shared/ActionButton';
import { SettingsCard } from '../../../shared/SettingsCard';
import { Caption, CardTitle } from '../../../shared/texts';
import { storedDraft } from '../draft';
import { RoundBadge } from '../RoundBadge';
import { DisconnectIcon } from '../webDavIcons';
import type { WebDavAccountProps } from './accountProps';

/**
 * Without `as const` the values would widen to plain strings, which the sx type doesn't take for
 * flexWrap.
 */
const rowSx = { display: 'flex', flexWrap: 'wrap', alignItems: 'center' } as const;

/** Who is signed in where, and the ways to pause that or end it. */
export function AccountHeader({ syncStatus, draft, loading, handlers }: WebDavAccountProps) {
  const { enabled } = syncStatus;
  // An empty stored name counts as none and gives way to the draft's, and after that to "未命名账户".
  const name = syncStatus.config.username || draft.username;
  // The address comes from storedDraft, so one that is being typed below doesn't appear here
  // before it is saved. The span around the icon button is needed because a disabled button fires
  // no pointer events, and the tooltip would stay away.
  return (
    <SettingsCard sx={{ ...rowSx, gap: '12px' }}>
      <RoundBadge size={34}>{accountInitial(name)}</RoundBadge>
      <Box sx={{ flex: '1 1 180px', minWidth: 0, overflowWrap: 'anywhere' }}>
        <Box sx={{ ...rowSx, columnGap: '8px' }}>
          <CardTitle>{name || '未命名账户'}</CardTitle>
          {enabled ? (
            <Chip size="small" color="success" label="同步运行中" />
          ) : (
            <Chip size="small" variant="outlined" label="同步已停用" />
          )}
        </Box>
        <Caption>{storedDraft(syncStatus).baseUrl}</Caption>
      </Box>
      <Box sx={{ ...rowSx, gap: '8px', marginLeft: 'auto' }}>
        <ActionButton
          variant={enabled ? 'outlined' : 'contained'}
          disabled={loading}
          onClick={enabled ? handlers.onDisable : handlers.onEnable}
        >
          {enabled ? '停用同步' : '恢复同步'}
        </ActionButton>
        <Tooltip title="断开账户" describeChild>
          <span>
            <IconButton size="small" aria-label="断开账户" disabled={loading} onClick={handlers.onDisconnect}>
              <DisconnectIcon fontSize="small" />
            </IconButton>
          </span>
        </Tooltip>
      </Box>
    </SettingsCard>
  );
}

/**
 * Destructuring a string takes a whole code point, so an emoji isn't cut in half. " me" gives "M",
 * and a blank name gives "?".
 */
function accountInitial(name: string): string {
  const [first = '?'] = name.trim();
  return first.toUpperCase();
}
