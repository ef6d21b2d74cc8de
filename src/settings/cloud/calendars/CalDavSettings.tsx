/*
 * Lays out the CalDAV page: the switch, the account fields, the connection test, the choice of
 * calendar and the sync options. It keeps no state of its own. Edits go as partial changes to
 * change from useCalDav, which merges them into the form and saves them after a delay, so there is
 * no save button. The calendars come from a successful connection test, and the choice stays
 * hidden before one.
 */
import Stack from '@mui/material/Stack';
import { SyncIcon } from '../../../icons/cloudIcons';
import { ActionButton } from '../../shared/ActionButton';
import { ConfigField } from '../../shared/form/ConfigField';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { SwitchRow } from '../../shared/SwitchRow';
import { PageTitle } from '../PageTitle';
import { PanelAlert } from '../PanelAlert';
import { CalendarChoice } from './CalendarChoice';
import { SyncOptionRows } from './SyncOptionRows';
import { useCalDav } from './useCalDav';

/**
 * The constant assertion keeps the names literal, which lets them index the config with its types
 * intact. The name is taken out before the rest is spread on the field.
 */
const ACCOUNT_FIELDS = [
  { name: 'serverUrl', label: 'CalDAV 服务器地址', placeholder: 'https://caldav.example.com' },
  { name: 'username', label: '用户名' },
  { name: 'password', label: '密码/应用专用密码', masked: true },
] as const;

/** Mirrors the todos in a calendar on a CalDAV server. */
export function CalDavSettings() {
  const { config, change, lastSync, calendars, message, clear, testing, test, syncing, syncNow } =
    useCalDav();
  // The last sync is told only while the switch is on and a time is known. A calendar's URL serves
  // as its id and is what gets stored as calendarUrl; it also stands in as the detail when there
  // is no description. Syncing needs only the switch here, as the hook stores pending edits before
  // it starts.
  return (
    <>
      <Stack spacing="12px">
        <PageTitle>CalDAV 日历同步</PageTitle>
        <PanelAlert message={message} onClose={clear} isNextAwaited={testing || syncing} />
      </Stack>
      <SwitchRow
        primary="启用日历同步"
        secondary={config.enabled && lastSync && `上次同步: ${new Date(lastSync).toLocaleString('zh-CN')}`}
        checked={config.enabled}
        onChange={(enabled) => change({ enabled })}
      />

      <SettingsSectionLabel>服务器配置</SettingsSectionLabel>
      <Stack spacing="16px" sx={{ marginTop: '16px', alignItems: 'flex-start' }}>
        {ACCOUNT_FIELDS.map(({ name, ...field }) => (
          <ConfigField
            key={name}
            {...field}
            value={config[name]}
            onChange={(text) => change({ [name]: text })}
          />
        ))}
        <ActionButton busy={testing} onClick={test}>
          测试连接
        </ActionButton>
      </Stack>

      <CalendarChoice
        calendars={calendars.map(({ url, displayName = '', description }) => ({
          id: url,
          name: displayName,
          detail: description || url,
        }))}
        chosenId={config.calendarUrl}
        onChoose={(calendarUrl) => change({ calendarUrl })}
      />

      <SettingsSectionLabel>同步选项</SettingsSectionLabel>
      <SyncOptionRows options={config} intervalLabel="自动同步间隔" onChange={change} />
      <ActionButton
        busy={syncing}
        disabled={!config.enabled}
        startIcon={<SyncIcon />}
        onClick={syncNow}
        sx={{ marginTop: '16px' }}
      >
        立即同步
      </ActionButton>
    </>
  );
}
