/*
 * Lays out the Google Calendar page around useGoogleCalendar, which holds its state. The account
 * card is always there, while the calendars, options and sync button appear only once the account
 * is connected. Unlike the CalDAV form, changes are not delayed: each one goes straight to save,
 * which sends them one after the other.
 */
import Stack from '@mui/material/Stack';
import { SyncIcon } from '../../../icons/cloudIcons';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { SwitchRow } from '../../shared/SwitchRow';
import { PageTitle } from '../PageTitle';
import { PanelAlert } from '../PanelAlert';
import { CalendarChoice } from './CalendarChoice';
import { GoogleAccountCard } from './GoogleAccountCard';
import { SyncOptionRows } from './SyncOptionRows';
import { useGoogleCalendar } from './useGoogleCalendar';

/** Mirrors the todos in a calendar of a Google account. */
export function GoogleCalendarSettings() {
  const { config, calendars, save, ...page } = useGoogleCalendar();
  // A calendar without a description shows its access role instead, so the role owner gives "访问权限:
  // owner". Syncing needs the switch and a chosen calendar, as an empty calendarId disables the
  // button. Disconnecting resets connected, which takes the whole lower part away.
  return (
    <>
      <Stack spacing="12px" sx={{ marginBottom: '20px' }}>
        <PageTitle>Google Calendar 设置</PageTitle>
        <PanelAlert message={page.message} onClose={page.clear} isNextAwaited={page.syncing} />
      </Stack>
      <SettingsSectionLabel first>账号连接</SettingsSectionLabel>
      <GoogleAccountCard
        connected={config.connected}
        authorizing={page.authorizing}
        onConnect={page.connect}
        onDisconnect={page.disconnect}
      />
      {config.connected && (
        <>
          <CalendarChoice
            calendars={calendars.map(({ id, displayName, description, accessRole = '', primary }) => ({
              id,
              name: displayName,
              detail: description || `访问权限: ${accessRole}`,
              isPrimary: primary,
            }))}
            chosenId={config.calendarId}
            onChoose={(calendarId) => save({ calendarId })}
          />
          <SettingsSectionLabel>同步选项</SettingsSectionLabel>
          <SyncOptionRows options={config} intervalLabel="同步间隔" onChange={save} />
          <SwitchRow primary="启用同步" checked={config.enabled} onChange={(enabled) => save({ enabled })} />
          <ActionButton
            busy={page.syncing}
            disabled={!config.enabled || !config.calendarId}
            startIcon={<SyncIcon />}
            onClick={page.syncNow}
            sx={{ marginTop: '16px' }}
          >
            立即同步
          </ActionButton>
        </>
      )}
    </>
  );
}
