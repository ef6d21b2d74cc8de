/*
 * Lets two computers, each with its own database, and another calendar program change the same
 * calendar, on Radicale and on Xandikos. The computers reach the server through a proxy and the
 * other program goes there directly, so the proxy's list of writes tells what the computers alone
 * have sent. The tests make changes, sync the computers one after the other, and compare all sides
 * in one text form. Two of them end with syncs after which nothing may have been written. As the
 * order of syncs decides who hears of what, automatic syncing is stopped after each connection.
 */
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import {
  CALDAV_LOGIN,
  type CalDAVServer,
  OtherCalendarProgram,
  startCalDAVServer,
  startXandikos,
} from '../../../tests/support/peers/caldavServer';
import { type FaultyProxy, startFaultyProxy } from '../../../tests/support/peers/faultyProxy';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { useTestPages } from '../../ipc/testPages';
import { toggleCompletion } from '../todos/completion';
import { CalDAVClient } from './CalDAVClient';
import { CalDAVSyncService } from './CalDAVSyncService';

const ROUNDS = 10;

const first = useTestDatabase();
const databases = [first, useTestDatabase()];
const pages = useTestPages(() => {
  // Both computers live in one process, which has one desktop.
  vi.spyOn(pages.recording.channels, 'handle').mockImplementation(() => {});
});

describe.each([
  ['Radicale', startCalDAVServer],
  ['Xandikos', startXandikos],
])('on %s', (_name, start) => {
  let server: CalDAVServer;
  let proxy: FaultyProxy;
  beforeAll(async () => {
    server = await start();
    proxy = await startFaultyProxy(server.serverUrl);
  });
  afterAll(() => Promise.all([server.stop(), proxy.stop()]));

  it.each(['names its states', 'counts them'])(
    'fills a calendar that was made anew, and none that was emptied, where the server %s',
    async (habit) => {
      // Taken before the spy replaces it, so that the replacement can still ask the server instead
      // of calling itself.
      const { listChanges } = CalDAVClient.prototype;
      if (habit === 'counts them') {
        // Where the client's own method returns nothing for a state, this one reports an empty
        // list of changes. The service then can't tell from this answer that the calendar is a new
        // one.
        vi.spyOn(CalDAVClient.prototype, 'listChanges').mockImplementation(async function (
          this: CalDAVClient,
          ...state
        ) {
          // Such a server takes a number from before for one that is still to come.
          return (await listChanges.apply(this, state)) ?? { token: '1', present: [], deleted: [] };
        });
      }
      const todos = new TodoDAO(first);
      const service = new CalDAVSyncService(todos, new SettingDAO(first));
      const calendarUrl = `${server.calendarHome}${habit.length}/`;
      const make = () => OtherCalendarProgram.makeCalendar(calendarUrl);
      const addresses = { serverUrl: server.serverUrl, calendarUrl };
      const way = { syncInterval: '30', syncDirection: 'bidirectional' };
      await service.saveConfig({ ...CALDAV_LOGIN, ...addresses, ...way, enabled: true });
      service.stopAutoSync();
      // Returns the titles in the calendar, not those in the database. The variable "other" is
      // read at each call, so after the calendar is made anew this looks into the new one.
      const sync = async () => {
        expect((await service.syncNow()).errors).toEqual([]);
        return (await listItems(other)).map((item) => item.split('|')[0]);
      };
      const remove = async (...titles: string[]) => {
        for (const [name, lines] of await other.readAll())
          if (titles.some((title) => lines.includes(`SUMMARY:${title}`))) await other.delete(name);
      };

      let other = await make();
      for (const content of ['one', 'two', 'three']) todos.create({ content });
      expect(await sync()).toEqual(['one', 'three', 'two']);
      await remove('one');
      expect(await sync()).toEqual(['three', 'two']);

      await other.delete('');
      other = await make();
      // The new calendar gets back what the old one still had. "one" was deleted there before, and
      // must not return with the others.
      expect(await sync()).toEqual(['three', 'two']);
      await remove('two', 'three');
      expect([await sync(), await sync()]).toEqual([[], []]);
      expect(todos.findAll()).toHaveLength(3);
    },
  );

  // The address has to be one below the proxy's, or the writes of these computers would go past it
  // uncounted.
  const connect = async (calendarUrl: string) => {
    const computers = databases.map((database) => {
      const todos = new TodoDAO(database);
      return { todos, service: new CalDAVSyncService(todos, new SettingDAO(database)) };
    });
    for (const { service } of computers) {
      await service.saveConfig({
        ...CALDAV_LOGIN,
        enabled: true,
        serverUrl: proxy.baseUrl,
        calendarUrl,
        syncInterval: '30',
        syncDirection: 'bidirectional',
      });
      service.stopAutoSync();
    }
    return computers;
  };

  it('two computers and another program agree after each round of changes', async () => {
    const calendarUrl = `${server.calendarHome}shared/`;
    const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
    const computers = await connect(calendarUrl.replace(server.serverUrl, proxy.baseUrl));
    const syncAll = async () => {
      // The first one hears of the second one's changes only now.
      for (const { service } of [...computers, ...computers]) {
        expect((await service.syncNow()).errors).toEqual([]);
      }
    };

    const todos = ['shopping', 'watering', 'reading'].map(
      (content): Fields => ({ content, description: '', due_date: null, is_completed: 0 }),
    );
    for (const [index, computer] of computers.entries()) computer.todos.create(todos[index] as Fields);
    // Xandikos can't find a name with "#" when it is asked for several items at once.
    await other.writeTodo('their%231.ics', 'UID:theirs', 'DTSTAMP:20250101T000000Z', 'SUMMARY:reading');
    await syncAll();

    for (let round = 0; round < ROUNDS; round++) {
      for (const [place, todo] of todos.entries()) {
        const change = changeOf(todo, round + place, round);
        todos[place] = { ...todo, ...change };
        // A remainder of 2 names no computer, so nothing is found and the change is made in the
        // calendar by the other program.
        const database = computers[(round + place) % 3]?.todos;
        const found = database?.findAll().find(({ content }) => content === todo.content);
        if (found) database?.update(found.id, change);
        else await editItem(other, todo.content, change);
      }
      await syncAll();
      const expected = todos.map(describeTodo).sort();
      for (const computer of computers) {
        expect(computer.todos.findAll().map(describeTodo).sort()).toEqual(expected);
      }
      expect(await listItems(other)).toEqual(expected);
    }

    // Nothing has changed since the last round, so a write now would mean that a computer takes
    // the result of an earlier sync for a change.
    proxy.reset();
    await syncAll();
    expect(proxy.writes()).toEqual([]);
  });

  it('a time is the same moment on a computer in another time zone', async () => {
    onTestFinished(() => void vi.unstubAllEnvs());
    const calendarUrl = `${server.calendarHome}zones/`;
    await OtherCalendarProgram.makeCalendar(calendarUrl);
    const computers = await connect(calendarUrl.replace(server.serverUrl, proxy.baseUrl));
    const zones = ['Europe/Berlin', 'Asia/Shanghai'];
    // Syncs the computers in the given order, each in its own zone, and returns the due date that
    // each has afterwards. Node follows a change of TZ while it runs, so one process can play
    // both.
    const moments = async (...order: readonly number[]) => {
      for (const place of order) {
        vi.stubEnv('TZ', zones[place]);
        expect((await computers[place]?.service.syncNow())?.errors).toEqual([]);
      }
      return computers.map(({ todos }) => todos.findAll()[0]?.due_date);
    };
    const move = (place: number, due_date: string) => {
      for (const { id } of computers[place]?.todos.findAll() ?? [])
        computers[place]?.todos.update(id, { due_date });
    };

    // At 15:00 here, then at 15:00 there, and then a whole day that gets the time at which there a day begins.
    const [here, there, midnight] = ['14:00', '07:00', '16:00'].map((time) => `2027-01-12T${time}:00.000Z`);
    // In January Berlin is one hour ahead of UTC and Shanghai eight. So 14:00Z is 15:00 in Berlin,
    // 07:00Z is 15:00 in Shanghai, and 16:00Z is midnight there, where 13 January begins.
    computers[0]?.todos.create({ content: 'call', due_date: here });
    expect(await moments(0, 1, 0)).toEqual([here, here]);
    move(1, there ?? '');
    expect(await moments(1, 0, 1)).toEqual([there, there]);
    // A day without a time must stay the same day in both zones. The step after it checks the
    // opposite, that a time at midnight isn't taken for a whole day.
    move(0, '2027-01-12');
    expect(await moments(0, 1, 0)).toEqual(['2027-01-12', '2027-01-12']);
    move(0, midnight ?? '');
    expect(await moments(0, 1, 0)).toEqual([midnight, midnight]);
    proxy.reset();
    await moments(1, 0, 1, 0);
    expect(proxy.writes()).toEqual([]);
  });

  // The rule of a repeating todo stays on the computer that has it.
  it.each([
    ['pay here', 'sync here', 'put off there', 'sync there'],
    ['put off there', 'sync there', 'pay here', 'sync here'],
    ['pay here', 'put off there', 'sync here', 'sync there'],
    ['pay here', 'put off there', 'sync there', 'sync here'],
  ])('what is paid is not due again before its next day: %s, %s, %s, %s', async (...steps) => {
    // Only the date is faked. Timers run on, as the requests to the servers may wait for them.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const calendarUrl = `${server.calendarHome}${steps.join('-').replaceAll(' ', '-')}/`;
    const other = await OtherCalendarProgram.makeCalendar(calendarUrl);
    const [here, there] = await connect(calendarUrl.replace(server.serverUrl, proxy.baseUrl));
    if (!here || !there) throw new Error('there are two computers');
    const sync = async (...computers: readonly (typeof here)[]) => {
      for (const { service } of computers) expect((await service.syncNow()).errors).toEqual([]);
    };
    const changeAll = ({ todos }: typeof here, change: (todo: TodoRecord) => TodoColumns | null) => {
      for (const todo of todos.findAll()) todos.update(todo.id, change(todo) ?? {});
    };
    // Writes the titles and days of the calendar and of both computers as one text each, and drops
    // equal ones. A single entry in the result therefore means that all three agree.
    const dueDates = async () => {
      const items = (await listItems(other)).map((item) => item.split('|'));
      const all = [here, there].map(({ todos }) =>
        todos.findAll().map((todo) => [todo.content, todo.due_date]),
      );
      const days = [items.map(([content, , due]) => [content, due]), ...all].map((todos) =>
        todos.sort().join(),
      );
      return [...new Set(days)];
    };
    const acts: Readonly<Record<string, () => unknown>> = {
      'pay here': () => changeAll(here, (todo) => toggleCompletion(todo)),
      'put off there': () => changeAll(there, () => ({ due_date: '2026-09-01' })),
      'sync here': () => sync(here),
      'sync there': () => sync(there),
    };

    // Both were paid before.
    vi.setSystemTime(new Date(2026, 6, 31, 8));
    here.todos.create({ content: 'rent', due_date: '2026-07-31', repeat_type: 'monthly' });
    here.todos.create({ content: 'help', due_date: '2026-07-31', repeat_type: 'weekly', repeat_days: '1' });
    await sync(here, there);
    acts['pay here']?.();
    vi.setSystemTime(new Date(2026, 7, 31, 8));
    changeAll(here, () => ({ due_date: '2026-08-31' }));
    await sync(here, there);
    for (const [index, step] of steps.entries()) {
      // The steps happen at 9:00, 10:00, 11:00 and 12:00, so a payment and a postponement differ
      // in time and the later one is known.
      vi.setSystemTime(new Date(2026, 7, 31, 9 + index));
      await acts[step]?.();
    }
    await sync(here, there, here, there);
    // The payment wins over 1 September in all four orders, even where the postponement came
    // later. From 31 August the monthly one goes to 30 September, as that month has no 31st, and
    // the weekly one from Monday to Monday, 7 September.
    expect(await dueDates()).toEqual(['help,2026-09-07,rent,2026-09-30']);

    // Who knows of it can put off the next one.
    vi.setSystemTime(new Date(2026, 8, 5, 8));
    // By now this computer has heard of the payment, so its new day is meant for the next
    // occurrence and has to reach the other side.
    changeAll(there, () => ({ due_date: '2026-10-02' }));
    await sync(there, here);
    expect(await dueDates()).toEqual(['help,2026-10-02,rent,2026-10-02']);
  });
});

type Fields = Pick<TodoRecord, 'content' | 'description' | 'due_date' | 'is_completed'>;

function changeOf({ content, is_completed }: Fields, kind: number, round: number): Partial<Fields> {
  const changes: readonly Partial<Fields>[] = [
    { content: `${content.split(' ')[0]} ${round}` },
    { description: `text ${round}` },
    { due_date: `2025-11-${10 + round}` },
    { is_completed: is_completed ? 0 : 1 },
  ];
  return changes[kind % changes.length] ?? {};
}

function describeTodo({ content, description, due_date, is_completed }: Fields): string {
  return [content, description, due_date, is_completed].join('|');
}

async function editItem(other: OtherCalendarProgram, title: string, change: Partial<Fields>): Promise<void> {
  // All four lines are built, but only those of fields named in the change are used. The others
  // may contain "undefined".
  const lines = {
    content: `SUMMARY:${change.content}`,
    description: `DESCRIPTION:${change.description}`,
    due_date: `DUE;VALUE=DATE:${change.due_date?.replaceAll('-', '')}`,
    is_completed: `STATUS:${change.is_completed ? 'COMPLETED' : 'NEEDS-ACTION'}`,
  };
  const items = await other.readAll();
  const [name = '', before = []] = [...items].find(([, item]) => item.includes(`SUMMARY:${title}`)) ?? [];
  const changed = (Object.keys(change) as (keyof Fields)[]).map((field) => lines[field]);
  // Cuts "DUE;VALUE=DATE:20251112" down to "DUE", so the old line is dropped whatever parameters
  // it has. The new lines then go in just before END:VTODO, inside the item.
  const names = changed.map((line) => line.replace(/\W.*/, ''));
  const kept = before.filter((line) => !names.some((property) => line.startsWith(property)));
  await other.write(
    name,
    kept.flatMap((line) => (line === 'END:VTODO' ? [...changed, line] : line)),
  );
}

async function listItems(other: OtherCalendarProgram): Promise<string[]> {
  const describeItem = (lines: readonly string[]) => {
    const read = (name: string) => lines.find((line) => line.startsWith(name))?.replace(/^[^:]*:/, '');
    return describeTodo({
      content: read('SUMMARY') ?? '',
      description: read('DESCRIPTION') ?? '',
      due_date: read('DUE')?.replace(/^(....)(..)(..).*/, '$1-$2-$3') ?? null,
      is_completed: read('STATUS') === 'COMPLETED' ? 1 : 0,
    });
  };
  return [...(await other.readAll()).values()].map(describeItem).sort();
}
