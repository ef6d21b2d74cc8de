/*
 * Lets three computers change one widget record and one settings table at random, with passes that
 * break off, and then checks that nothing was lost. A step either changes the data through
 * Computer.change and notes the same change in made, or runs a pass that may fail and restarts the
 * device. The loop runs on a faked clock; afterwards the computers sync in turn until they must
 * agree with made. A last round has to leave the server unwritten.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { createDevice, type TestDevice } from './testDevices';

const dav = useWebDav('apache');
const MINUTE = 60_000;
const TABLE = 'pluginShortcuts';

afterEach(() => vi.useRealTimers());

/** Numbers from 0 to below `limit`, the same ones in each run. */
function createRandom(seed: number): (limit: number) => number {
  // The seed must not be 0, as the state would then stay 0. Products stay below 2^53, so the
  // remainder is exact. Seed 1 gives 48271 first, and a limit of 3 makes 1 of it.
  let state = seed;
  return (limit) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % limit;
  };
}

class Computer {
  readonly widgets: WidgetDAO;

  constructor(readonly device: TestDevice) {
    this.widgets = new WidgetDAO(device.manager);
  }

  /** What stands in the record and in the table. */
  read() {
    const { fields } = this.widgets.exportForSync('i')[0] ?? {};
    // Object(undefined) is an empty object, so before the first change the list falls back to [].
    return { record: Object(fields), table: Object(this.device.settings.get(TABLE)?.value) };
  }

  /** Both have a field for each computer, which only that one changes, and a list to which all add. */
  change(kind: 'record' | 'table', text: string): void {
    const { list = [] } = this.read()[kind];
    const changes = { [this.device.name]: text, list: [...list, text] };
    if (kind === 'record') this.widgets.updateRecord('i', 'rows', 'r', changes);
    else this.device.settings.set(TABLE, { ...this.read().table, ...changes }, 'json');
  }
}

it.each([1, 2])('keeps every change of three computers, also when passes break off: %i', async (seed) => {
  // Timers stay real, as the requests to the server need them.
  vi.useFakeTimers({ toFake: ['Date'] });
  const random = createRandom(seed);
  const computers: Computer[] = [];
  for (const name of ['a', 'b', 'c']) {
    computers.push(new Computer(await createDevice(name, { ...dav.account, retryAttempts: 1 })));
  }
  const syncAll = async () => {
    // The second time round brings the first computers what the later ones sent.
    for (const { device } of [...computers, ...computers]) await device.engine.performSync();
  };
  computers[0]?.widgets.insertWidget({ id: 'w' });
  computers[0]?.widgets.insertInstance({ id: 'i', widgetId: 'w' });
  computers[0]?.widgets.insertRecords('i', 'rows', [{ _id: 'r' }]);
  await syncAll();

  const made = { record: { list: [] as string[] }, table: { list: [] as string[] } };
  for (let step = 0; step < 50; step++) {
    vi.setSystemTime(Date.now() + (1 + random(300)) * MINUTE);
    const computer = computers[random(3)];
    const kind = random(2) === 0 ? 'record' : 'table';
    if (random(2) === 0) {
      const text = `change ${step}`;
      computer?.change(kind, text);
      Object.assign(made[kind], { [computer?.device.name ?? '']: text, list: [...made[kind].list, text] });
      continue;
    }
    // One pass in three meets errors after 0 to 13 requests, and they last until the reset.
    if (random(3) === 0) dav.proxy.fail({ skip: random(14), times: Number.POSITIVE_INFINITY }, 500);
    await computer?.device.engine.performSync().catch(() => {});
    dav.proxy.reset();
    computer?.device.restart();
  }

  vi.setSystemTime(Date.now() + 120 * MINUTE); // What a pass left on the server holds up the others for an hour.
  await syncAll();
  vi.setSystemTime(Date.now() + 120 * MINUTE);
  await syncAll();
  // The order in which lists are joined is left open, but a text that is missing or doubled still
  // fails.
  const inAnyOrder = ({ list, ...fields }: { list: string[] }) => ({ ...fields, list: list.sort() });
  for (const computer of computers) {
    const { record, table } = computer.read();
    expect([record, table].map(inAnyOrder)).toEqual([made.record, made.table].map(inAnyOrder));
  }
  dav.proxy.reset();
  await syncAll();
  expect(dav.proxy.writes()).toEqual([]);
});
