/*
 * Switches the tab between an overview of the sync services and the settings page of one service.
 * A single state holds either 'registry' or the id of a provider. The overview sets it through
 * onOpenSettings and the back button resets it. The state is local, so a newly mounted tab starts
 * with the overview.
 */
import Button from '@mui/material/Button';
import { type ComponentType, Suspense, useState } from 'react';
import { ChevronLeftIcon } from '../../icons/controlIcons';
import { lazily } from '../../utils/lazily';
import { CloudBackupSettings } from './backup/CloudBackupSettings';
import { SyncOverview } from './overview/SyncOverview';
import type { ProviderId } from './overview/syncRows';
import { PhoneConnectTeaser } from './PhoneConnectTeaser';

/**
 * The Record type demands a page for each provider id. The pages are created once, outside the
 * component, because a new component type on each render would remount the page and lose its
 * state.
 */
const PAGES: Readonly<Record<ProviderId, ComponentType>> = {
  nutcloud: lazily(() => import('./webdav/WebDavSyncPanel'), 'WebDavSyncPanel'),
  'google-calendar': lazily(() => import('./calendars/GoogleCalendarSettings'), 'GoogleCalendarSettings'),
  caldav: lazily(() => import('./calendars/CalDavSettings'), 'CalDavSettings'),
};

/** The overview of what is synchronised, or the page of one service. */
export function CloudSyncTab() {
  const [pageId, setPageId] = useState<ProviderId | 'registry'>('registry');

  if (pageId === 'registry') {
    return (
      <>
        <PhoneConnectTeaser wrapperSx={{ marginBottom: '12px' }} />
        <SyncOverview onOpenSettings={setPageId} />
        <CloudBackupSettings />
      </>
    );
  }
  // Past the early return pageId can only be a provider id, so the lookup finds a page.
  const Page = PAGES[pageId];
  return (
    <>
      <Button
        ref={takeOverFocus}
        size="small"
        disableFocusRipple
        startIcon={<ChevronLeftIcon />}
        onClick={() => setPageId('registry')}
        sx={{ marginBottom: '12px' }}
      >
        返回同步总览
      </Button>
      <Suspense>
        <Page />
      </Suspense>
    </>
  );
}

/** The button that led here is gone, and the keyboard's place with it, unless a text has kept it. */
function takeOverFocus(button: HTMLButtonElement | null): void {
  // The body is the active element when nothing else has focus. React also calls this with null
  // when the button goes away, hence the optional call.
  if (document.activeElement === document.body) button?.focus();
}
