/*
 * Draws one row for each kind of data from what useSyncOverview returns, and above them an
 * invitation while no row has a service set up. The invitation waits for the first load, since
 * unread services look unconfigured too.
 */
import Box from '@mui/material/Box';
import { CloudIcon } from '../../../icons/cloudIcons';
import { InvitationCard } from '../InvitationCard';
import { SyncRow } from './SyncRow';
import { isUnconfigured, type ProviderId } from './syncRows';
import { useSyncOverview } from './useSyncOverview';

/** For each kind of data: which service carries it, whether it takes part, and how the last sync went. */
export function SyncOverview({
  onOpenSettings,
}: {
  /**
   * Called by the invitation and the rows' settings buttons. The hook gets it as well, because a
   * toggle may lead to a settings page when its service is not ready.
   */
  readonly onOpenSettings: (provider: ProviderId) => void;
}) {
  const { rows, isLoaded, chooseTodoProvider, toggle } = useSyncOverview(onOpenSettings);
  return (
    <>
      {isLoaded && rows.every(isUnconfigured) && (
        <InvitationCard
          isUrged
          icon={CloudIcon}
          title="还没有配置同步服务"
          text="配置坚果云或自建 WebDAV 后，笔记、图片、待办等会在设备之间同步"
          button="配置同步"
          onAccept={() => onOpenSettings('nutcloud')}
          sx={{ marginBottom: '12px' }}
        />
      )}
      <Box>
        {rows.map((row) => (
          <SyncRow
            key={row.category}
            row={row}
            isLoaded={isLoaded}
            onChooseProvider={chooseTodoProvider}
            onToggle={() => toggle(row)}
            onOpenSettings={() => onOpenSettings(row.selectedProvider)}
          />
        ))}
      </Box>
    </>
  );
}
