/*
 * Shows the overall state of synchronisation as a cloud button and opens the popover with the
 * details. A SyncWatch owned by the component follows the core and keeps the modules in its store;
 * each change there renders the button and the popover anew. The popover's button leads back to
 * the watch, which starts a pass.
 */
import Badge from '@mui/material/Badge';
import CircularProgress from '@mui/material/CircularProgress';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { CloudAlertIcon, CloudDoneIcon, CloudOffIcon } from '../../icons/cloudIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { type OverallStatus, overallSyncStatus, syncStatusSummary } from './modules';
import { SyncStatusPopover } from './SyncStatusPopover';
import { SyncWatch } from './SyncWatch';

/** The cloud in the title bar: tells how the synchronisation fares, and leads to the button that starts one. */
export function SyncStatusIndicator() {
  // Created through the initializer so that one watch lasts as long as the component. Built
  // directly in the body, a new one with an empty store would appear at every render.
  const [watch] = useState(() => new SyncWatch());
  // The ending that mount returns serves as the effect's cleanup and stops the polling and the
  // listeners.
  useEffect(() => watch.mount(), [watch]);
  const modules = useStore(watch.store, (state) => state.modules);
  // Doubles as the open flag: the popover is open while an element is set.
  const [anchor, setAnchor] = useState<Element | null>(null);

  return (
    <>
      <CompactIconButton
        title={syncStatusSummary(modules)}
        aria-haspopup="dialog"
        sx={buttonSx}
        onClick={({ currentTarget }) => {
          // currentTarget is the button itself, even when the click landed on the icon inside it.
          setAnchor(currentTarget);
          // The last poll may be up to ten seconds old, so opening asks afresh.
          void watch.loadSyncStatus();
        }}
      >
        <StatusIcon status={overallSyncStatus(modules)} />
      </CompactIconButton>
      <SyncStatusPopover
        anchor={anchor}
        modules={modules}
        onSync={watch.runManualSync}
        onClose={() => setAnchor(null)}
      />
    </>
  );
}

function StatusIcon({ status }: { readonly status: OverallStatus }) {
  if (status === 'syncing') return <CircularProgress size={20} sx={{ padding: '2px' }} />;
  if (status === 'success') return <CloudDoneIcon sx={{ color: '#4caf50' }} />;
  if (status === 'disabled') return <CloudOffIcon sx={{ color: 'text.disabled' }} />;
  // Only error and warning get this far, and both are also colour names that Badge knows.
  return (
    <Badge badgeContent="!" color={status} sx={badgeSx}>
      <CloudAlertIcon sx={{ color: status === 'error' ? '#f44336' : '#ff9800' }} />
    </Badge>
  );
}

/**
 * The badge sits at the edge of the icon and needs the visible overflow so as not to be cut off.
 */
const buttonSx = {
  width: '28px',
  height: '28px',
  borderRadius: '7px',
  overflow: 'visible',
  '& .MuiSvgIcon-root': { fontSize: '20px' },
} as const;

const badgeSx = {
  '& .MuiBadge-badge': { top: '3px', minWidth: '14px', height: '14px', padding: 0, fontSize: '10px' },
} as const;
