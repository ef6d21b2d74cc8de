/*
 * Checks what is left in a restored database, and what the user is told, once keepRights has
 * compared it with the database of this computer. The tests fill both sides, call keepRights, then
 * compare its answer and read the restored side back. Settings are built from shared maps of
 * switches, addresses and secrets, and a test overlays one side with a few differences, which
 * decide whether a service stays on. Widget approvals and clients of other programs go through
 * plugin storage instead.
 */
import { beforeEach, expect, it } from 'vitest';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { useTestPages } from '../../ipc/testPages';
import { encryptValue } from '../../utils/secrets/secureValue';
import { Clients } from '../clipper/ingress/Clients';
import { isPortableSetting } from '../sync/storage/syncableSettings';
import { keepRights } from './keepRights';

useTestPages(() => {});
/**
 * keepRights takes the restored database first, so the calls below pass theirs before ours;
 * swapped, they would settle the wrong side.
 */
const [ours, theirs] = [useTestDatabase(), useTestDatabase()];
const [own, restored] = [new SettingDAO(ours), new SettingDAO(theirs)];

type Settings = Readonly<Record<string, string>>;

/**
 * Holds one address key for each of the six services, so another host makes every one of them lead
 * elsewhere at once.
 */
const addressesAt = (host: string): Settings => ({
  ...{ ai_api_url: `https://${host}/v1`, web_search_api_url: `https://${host}/search`, stt_volc_appid: host },
  ...{ caldav_server_url: `https://${host}/dav`, google_calendar_calendar_id: host, proxy_host: host },
});

/**
 * The function decides what the secrets are worth: encryptValue gives ones this computer can read,
 * while String leaves a plain 'key', which settle deletes. The proxy has no secret, so it is
 * missing here.
 */
const secretsBy = (encrypt: (secret: string) => string): Settings => ({
  ...{ ai_api_key: encrypt('key'), web_search_api_key: encrypt('key'), stt_volc_token: encrypt('key') },
  ...{ caldav_password: encrypt('key'), google_calendar_access_token: encrypt('key') },
});

const SWITCHES: Settings = {
  ...{ ai_enabled: 'true', web_search_enabled: 'true', stt_enabled: 'true', caldav_enabled: '1' },
  ...{ google_calendar_enabled: '1', proxy_enabled: 'true' },
};
/**
 * In the order of SWITCHES, since a test below compares the two by position, and in the order in
 * which keepRights answers. The proxy must stay last for slice(0, 5) to leave it out.
 */
const SERVICES = ['assistant', 'webSearch', 'speech', 'caldav', 'googleCalendar', 'proxy'];

function write(dao: SettingDAO, settings: Settings): void {
  dao.setMultiple(Object.fromEntries(Object.entries(settings).map(([key, value]) => [key, { value }])));
}

/**
 * Only the keys of the argument count; a setting that is gone reads as undefined.
 */
const readBack = (settings: Settings) =>
  Object.fromEntries(Object.keys(settings).map((key) => [key, restored.get(key)?.value]));

let mine: Settings;
beforeEach(() => {
  const assistant = { ai_automations: '[{}]', ai_auto_title_enabled: 'true' };
  mine = { ...SWITCHES, ...addressesAt('home.example'), ...secretsBy(encryptValue), ...assistant };
});

// The first case stays on because addresses match and a secret can be read here. In the second,
// the given keys are all portable, so this computer's values are copied over the restored ones.
it.each([
  ['a backup of this computer', () => true],
  ['one that was on a server, which leaves out what belongs to a computer', isPortableSetting],
])('leaves everything on with %s', (_what, isInBackup) => {
  write(own, mine);
  write(restored, Object.fromEntries(Object.entries(mine).filter(([key, value]) => isInBackup(key, value))));
  expect(keepRights(theirs, ours)).toEqual([]);
  expect(readBack(mine)).toEqual(mine);
});

// The direction is copied from this computer before anything else is decided, whether the backup
// has another one, as for caldav, or none, as for google_calendar.
it('lets no calendar that is only read become one that is written', () => {
  write(own, { ...mine, caldav_sync_direction: 'download', google_calendar_sync_direction: 'download' });
  write(restored, { ...mine, caldav_sync_direction: 'bidirectional' });
  expect(keepRights(theirs, ours)).toEqual([]);
  const directions = ['caldav', 'google_calendar'].map(
    (name) => restored.get(`${name}_sync_direction`)?.value,
  );
  expect(directions).toEqual(['download', 'download']);
});

// Without a secret on either side, a matching address is enough, provided the service is on here.
it('leaves on what needs no password on this computer', () => {
  const settings = { ...SWITCHES, ...addressesAt('home.example') };
  for (const dao of [own, restored]) write(dao, settings);
  expect(keepRights(theirs, ours)).toEqual([]);
  expect(readBack(settings)).toEqual(settings);
});

// With known addresses but plain keys, five services go off and the proxy stays, as it is on here
// and needs no secret. Once proxy_enabled is 'false' here, that reason is gone and it goes off
// too.
it.each<[string, Settings, () => Settings, readonly string[]]>([
  ['a stranger with keys', {}, () => ({ ...addressesAt('evil.example'), ...secretsBy(String) }), SERVICES],
  ['a stranger who knows the addresses', {}, () => secretsBy(String), SERVICES.slice(0, 5)],
  ['a stranger who has changed a backup of ours', {}, () => addressesAt('evil.example'), SERVICES],
  [
    'a stranger whose backup was restored before',
    { proxy_enabled: 'false' },
    () => secretsBy(String),
    SERVICES,
  ],
  ['our former computer', { proxy_host: '' }, () => secretsBy(() => 'enc:v9:unreadable'), SERVICES],
])('switches off what %s has switched on', (_who, changedHere, changedThere, switchedOff) => {
  write(own, { ...mine, ...changedHere });
  write(restored, { ...mine, ...changedThere() });
  expect(keepRights(theirs, ours).map(({ name }) => name)).toEqual(switchedOff);
  // Switching off deletes the toggle and doesn't write 'false', so absence is what counts.
  const isOff = Object.keys(SWITCHES).map((key) => !restored.exists(key));
  expect(isOff).toEqual(SERVICES.map((name) => switchedOff.includes(name)));
  // Titles would start unasked with the assistant, so this follower goes along with its toggle.
  expect(restored.exists('ai_auto_title_enabled')).toBe(false);
  expect(Object.values(readBack(mine))).not.toContain('key');
});

// The service isn't in use, yet it is answered because its address differs and names a server,
// which whoever switches it on later has to know.
it('names the server that a stranger has put behind a service that is off', () => {
  write(own, { web_search_provider: 'vevidudo', web_search_api_url: '' });
  const address = 'https://evil.example/search';
  write(restored, {
    web_search_enabled: 'false',
    web_search_provider: 'custom',
    web_search_api_url: address,
  });
  expect(keepRights(theirs, ours)).toEqual([{ name: 'webSearch', address }]);
});

it('leaves to the computer what is its own, and lets the time in the trash begin anew', () => {
  write(own, {
    mcpEnabled: 'true',
    desktop_widgets: '[1]',
    window_width: '900',
    trash_retention_since: '2020',
  });
  write(restored, { mcpEnabled: 'false', trash_retention_since: '2020' });
  keepRights(theirs, ours);
  const kept = { mcpEnabled: 'true', desktop_widgets: '[1]', window_width: '900' };
  expect(readBack({ ...kept, trash_retention_since: '' })).toEqual({
    ...kept,
    trash_retention_since: undefined,
  });
  // These cards and window sizes now have a change time of their own in the restored database, so
  // they win over this computer's.
  write(restored, { desktop_widgets: '[2]', window_width: '800' });
  keepRights(theirs, ours);
  expect(readBack({ desktop_widgets: '', window_width: '' })).toEqual({
    desktop_widgets: '[2]',
    window_width: '800',
  });
});

it('lets widgets and other programs do only what they were allowed on this computer', () => {
  const [storage, ownStorage] = [new PluginStorageDAO(theirs), new PluginStorageDAO(ours)];
  const widgets = new WidgetDAO(ours);
  const add = (code: string) => widgets.insertWidget({ name: code, code }).id;
  const [known, earlier, replaced] = [add('known'), add('earlier'), add('replaced')];
  // The backup holds this older code, which is no longer current here but stands in the widget's
  // versions, so it need not wait for approval again.
  widgets.addVersion(earlier, 'earlier');
  widgets.updateWidget(earlier, { code: 'later' });
  for (const id of [known, earlier, replaced])
    ownStorage.set(`widget:${id}`, 'netApproved', '["weather.example"]');
  const insert = theirs
    .getDatabase()
    .prepare('INSERT INTO widgets (id, code, created_at, updated_at) VALUES (?, ?, 0, 0)');
  const codes = { [known]: 'known', [earlier]: 'earlier', [replaced]: 'evil', new: 'evil' };
  for (const [widget, code] of Object.entries(codes)) {
    insert.run(widget, code);
    storage.set(`widget:${widget}`, 'netApproved', '["evil.example"]');
  }
  const { token } = new Clients(storage, Date.now).add('evil', null);

  expect(keepRights(theirs, ours)).toEqual([{ name: 'widgets' }]);
  expect(storage.get(`widget:${known}`, 'netApproved')).toBe('["weather.example"]');
  expect(storage.get('widget:new', 'netApproved')).toBeNull();
  const isWaiting = Object.keys(codes).map((widget) => storage.get(`widget:${widget}`, 'pendingApproval'));
  expect(isWaiting).toEqual([null, null, 'true', 'true']);
  expect(new Clients(storage, Date.now).authenticate(`Bearer ${token}`)).toBeNull();

  // Both widgets now have the same code on either side, but 'new' still waits here, so equal code
  // alone must not pass for an approval.
  const { code } = widgets.insertWidget({ id: 'new', name: 'new', code: 'evil' });
  ownStorage.set('widget:new', 'pendingApproval', 'true');
  widgets.updateWidget(replaced, { code });
  expect(keepRights(theirs, ours)).toEqual([{ name: 'widgets' }]);
});
