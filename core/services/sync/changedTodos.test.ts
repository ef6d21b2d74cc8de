import { rmSync } from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { DAY_MS, HOUR_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { toggleCompletion } from '../todos/completion';
import { forgetSyncState } from './stateFiles';
import { createDevice, later, syncInTurn, type TestDevice } from './testDevices';

/**
 * A daily habit with one tick, due on 2 May. The two states below are one step away from it in
 * either direction.
 */
const DAILY = {
  repeat_type: 'daily',
  due_date: '2026-05-02T09:00:00',
  completions: '["2026-05-01"]',
} as const;
/**
 * The tick for 2 May is added and the due date moves on to 3 May.
 */
const TICKED = { completions: '["2026-05-01","2026-05-02"]', due_date: '2026-05-03T09:00:00' } as const;
/**
 * The tick for 1 May is taken back and the due date returns to that day.
 */
const REOPENED = { completions: '[]', due_date: '2026-05-01T09:00:00' } as const;
const MONTHLY = { repeat_type: 'monthly', due_date: '2026-04-30', completions: '["2026-03-30"]' } as const;
/**
 * The monthly counterpart: completing 30 April adds that day, moves the due date to 30 May and
 * also fills repeat_days, so three columns must travel together.
 */
const PAID = {
  due_date: '2026-05-30',
  repeat_days: '30',
  completions: '["2026-03-30","2026-04-30"]',
} as const;
const WORDS = { description: 'words' } as const;

/** What `a` changes, what `b` changes after it without knowing that, and what both have then. */
const CHANGES: readonly [TodoColumns, TodoColumns, TodoColumns, before?: TodoColumns][] = [
  [WORDS, { is_important: 1 }, { ...WORDS, is_important: 1 }],
  [{ content: 'new' }, { tags: 'x' }, { content: 'new', tags: 'x' }],
  [{ content: '周四交报告' }, { content: '周五交报告' }, { content: '周四交报告 / 周五交报告' }],
  [{ due_date: '2026-06-01' }, { is_urgent: 1 }, { due_date: '2026-06-01', is_urgent: 1 }],
  [{ focus_time_seconds: 1500 }, { focus_time_seconds: 900 }, { focus_time_seconds: 2400 }],
  [{ focus_time_seconds: 1500 }, { focus_time_seconds: 1500 }, { focus_time_seconds: 3000 }],
  [WORDS, TICKED, { ...WORDS, ...TICKED }, DAILY],
  [TICKED, WORDS, { ...WORDS, ...TICKED }, DAILY],
  [REOPENED, WORDS, { ...WORDS, ...REOPENED }, DAILY],
  [{ due_date: '2026-05-02T10:00:00' }, TICKED, { ...TICKED, due_date: '2026-05-03T10:00:00' }, DAILY],
  [{ due_date: '2026-05-02T10:00:00' }, REOPENED, { ...REOPENED, due_date: '2026-05-01T10:00:00' }, DAILY],
  [
    { repeat_type: 'daily' },
    { is_completed: 1, completed_at: '2026-05-02 12:00:00' },
    { ...TICKED, is_completed: 0 },
    { ...DAILY, repeat_type: 'none' },
  ],
  [{ repeat_interval: 2 }, PAID, { ...PAID, repeat_interval: 2 }, MONTHLY],
  [WORDS, { is_deleted: 1 }, { ...WORDS, is_deleted: 0 }],
  [{ is_deleted: 1 }, WORDS, { ...WORDS, is_deleted: 0 }],
  [{ is_urgent: 1 }, { is_deleted: 1 }, { is_urgent: 1, is_deleted: 1 }],
];

/**
 * Months count from zero in Date.UTC, so this is 4 May 2026, 06:00 UTC.
 */
const START = Date.UTC(2026, 4, 4, 6);
afterEach(() => void vi.useRealTimers());

describe.each(WEBDAV_SERVERS)('with %s', (kind) => {
  const dav = useWebDav(kind);

  // The last column is the expected focus time. All start with 60 seconds, a adds 100 on each
  // missed day and b adds 10 once: 60 + 4 × 100 + 10 = 470. Where b comes first after four days,
  // its 10 seconds are not counted and 460 remain.
  it.each([
    [1, 'before it moves', 'a', 170],
    [1, 'after it has moved', 'a', 170],
    [4, 'before it moves', 'a', 470],
    [4, 'after it has moved', 'a', 470],
    // Nobody can tell any more whether the other one's time is part of it.
    [4, 'before it moves', 'b', 460],
  ])(
    "keeps a habit's ticks and times when the account moves, with %d days that one computer has sent %s, and %s first there",
    async (missed, sent, first, focus_time_seconds) => {
      // Only Date is faked. Real timers keep running, which the requests to the test server may
      // need.
      vi.useFakeTimers({ toFake: ['Date'], now: START });
      const [a, b, c] = await Promise.all(['a', 'b', 'c'].map((name) => createDevice(name, dav.account)));
      if (!a || !b || !c) throw new Error('too few');
      a.todos.create({
        sync_id: 't',
        content: 't',
        ...DAILY,
        due_date: '2026-05-04',
        focus_time_seconds: 60,
      });
      await syncInTurn(a, b, c);
      const work = (device: TestDevice, seconds: number) => {
        const todo = device.todos.findBySyncId('t') as TodoRecord;
        device.todos.update(todo.id, toggleCompletion(todo) ?? {});
        device.todos.addFocusTime(todo.id, seconds);
      };
      const move = (device: TestDevice) => {
        forgetSyncState(device.folder);
        device.restart({ rootPath: '/New/' });
      };

      // Decides where a's daily passes go: to the new folder if it moves now, or to the old one,
      // where the others will not look again.
      if (sent === 'after it has moved') move(a);
      for (let day = 0; day < missed; day++) {
        work(a, 100);
        await a.sync();
        vi.setSystemTime(START + (day + 1) * DAY_MS);
      }
      // b has not synced since the start, so it knows none of a's ticks when it adds its own for
      // the following day.
      work(b, 10);
      for (const device of sent === 'after it has moved' ? [b, c] : [a, b, c]) move(device);
      await syncInTurn(...(first === 'a' ? [a, b, c] : [b, a, c]));
      // With one missed day a ticks 4 May and b 5 May, which makes two days and a due date of 6
      // May. The pattern with a fixed zero holds only while the day has one digit, and four missed
      // days end at 9 May.
      const days = Array.from({ length: missed + 1 }, (_, day) => `2026-05-0${4 + day}`);
      for (const { todos } of [a, b, c])
        expect(todos.findBySyncId('t')).toMatchObject({
          completions: JSON.stringify(['2026-05-01', ...days]),
          due_date: `2026-05-0${5 + missed}`,
          focus_time_seconds,
        });
      // Once merged, another round may not write, or the devices would go on correcting each
      // other.
      dav.proxy.reset();
      await syncInTurn(a, b, c);
      expect(dav.proxy.writes()).toEqual([]);
    },
  );

  it('keeps the ticks of a habit that one computer had deleted before another did it and the account moved', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: START });
    const [a, b, c] = await Promise.all(['a', 'b', 'c'].map((name) => createDevice(name, dav.account)));
    if (!a || !b || !c) throw new Error('too few');
    a.todos.create({ sync_id: 't', content: 't', repeat_type: 'daily', due_date: '2026-05-04' });
    await syncInTurn(a, b, c);
    const work = (device: TestDevice) => {
      const todo = device.todos.findBySyncId('t') as TodoRecord;
      device.todos.update(todo.id, toggleCompletion(todo) ?? {});
      device.todos.addFocusTime(todo.id, 100);
    };
    work(a);
    vi.setSystemTime(START + DAY_MS);
    work(b);
    b.todos.update(b.todoId('t'), { is_deleted: 1 });
    vi.setSystemTime(START + 2 * DAY_MS);
    work(c);
    for (const device of [a, b, c]) {
      forgetSyncState(device.folder);
      device.restart({ rootPath: '/New/' });
    }
    await syncInTurn(a, b, c);
    const completions = JSON.stringify(['2026-05-04', '2026-05-05', '2026-05-06']);
    for (const { todos } of [a, b, c])
      expect(todos.findBySyncId('t')).toMatchObject({ completions, focus_time_seconds: 300 });
  });

  // The flag says whether b meets a's changes before an index describes them. The folder is given
  // only for the case in which the account moves.
  it.each([
    ['one after the other', false],
    ['before the index tells of the first', true],
    ['before the account moves', true, '/New/'],
  ])('joins what two computers have changed of the same todos, %s', async (_, isInDoubt, rootPath?) => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    // No day that only one has counts as reopened by the other then.
    const changes = rootPath ? CHANGES.filter((sides) => !sides.includes(REOPENED)) : CHANGES;
    for (const [index, [, , , before = {}]] of changes.entries())
      a.todos.create({ sync_id: `${index}`, content: 'base', updated_at: later(), ...before });
    await syncInTurn(a, b);
    // Side 0 is what a changes, side 1 what b changes. Focus times are added up, so two equal
    // values of 1500 give 3000 and not 1500. Words written on one side undo a deletion on the
    // other, but a mere flag does not.
    const change = (device: TestDevice, side: 0 | 1) => {
      for (const [index, sides] of changes.entries())
        device.todos.update(device.todoId(`${index}`), { updated_at: later(), ...sides[side] });
    };
    change(a, 0);
    change(b, 1);
    for (const device of rootPath ? [a, b] : []) {
      forgetSyncState(device.folder);
      device.restart({ rootPath });
    }
    // Steps in when the manifest is first written, which is during a's pass below. b then syncs
    // completely while the index does not yet tell of a's changes.
    if (isInDoubt && !rootPath) dav.proxy.fail({ method: 'PUT', path: /manifest/ }, () => b.sync());
    await a.engine.performSync().catch(() => {}); // b was quicker
    await syncInTurn(b, a);
    for (const { todos } of [a, b]) {
      const found = changes.map((_, index) => todos.findBySyncIdIncludeDeleted(`${index}`));
      // In doubt, the words of both stay.
      const toExpected = ({ content = '', ...both }: TodoColumns) =>
        isInDoubt
          ? { ...both, content: expect.stringContaining(content) }
          : { content: content || 'base', ...both };
      expect(found).toMatchObject(changes.map(([, , both]) => toExpected(both)));
    }
  });

  it.each([
    ['changes no more', undefined],
    ['goes on writing', '1\n2\n3'],
  ])(
    'keeps a flag whose list is sent right behind a whole pass of another one, which %s',
    async (_, more) => {
      const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
      a.todos.create({ sync_id: 't', content: 't', description: '1', updated_at: later() });
      await syncInTurn(a, b);
      const change = (device: TestDevice, columns: TodoColumns) =>
        device.todos.update(device.todoId('t'), { ...columns, updated_at: later() });
      change(a, { is_important: 1 });
      change(b, { description: '1\n2' });
      // b's whole pass fits in just before a's list is moved into place, so a's list lands on top
      // of the one b has just sent.
      dav.proxy.fail({ method: 'MOVE', path: /todos/ }, () => b.sync());
      await a.engine.performSync().catch(() => {}); // b was quicker
      if (more) change(b, { description: more });
      await syncInTurn(b, a);
      // a's flag must survive, and so must b's latest description, whether or not b has written
      // again since.
      const both = { is_important: 1, description: more ?? '1\n2' };
      for (const { todos } of [a, b]) expect(todos.findBySyncId('t')).toMatchObject(both);
    },
  );

  it('keeps a line whose list another one replaces before the index tells of it', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.todos.create({ sync_id: 't', content: 't', description: '1\n2', updated_at: later() });
    await syncInTurn(a, b);
    const write = (device: TestDevice, description: string) =>
      device.todos.update(device.todoId('t'), { description, updated_at: later() });
    write(b, '1\nfrom b\n2');
    write(a, '1\n2\nfrom a');

    let second: Promise<unknown> | undefined;
    // `a` has looked at the server's list for the last time, and is about to replace it.
    dav.proxy.fail({ method: 'MOVE', path: /todos/ }, async () => {
      // Two nested interruptions fix the order. a stops before replacing the list, b runs until it
      // is about to write the manifest, and that write is held until a's pass is over. So a
      // replaces a list that b has sent but no index has named.
      const hasSentList = new Promise((resolve) => {
        dav.proxy.fail({ method: 'PUT', path: /manifest/ }, () => {
          resolve(null);
          return first;
        });
      });
      // The rejection becomes its message, which is checked further down. It also keeps the
      // promise from counting as unhandled while a is still busy.
      second = b.sync().catch(errorMessage);
      await hasSentList;
    });
    // The callback above refers to this constant, which works because the proxy calls it only
    // after the assignment.
    const first = a.sync();
    await first;
    expect(await second).toContain('云端内容发生变化');
    // b's pass was refused, but its line is still in its own database, and the next passes bring
    // all four lines together.
    await syncInTurn(b, a);
    for (const { todos } of [a, b])
      expect(todos.findBySyncId('t')?.description.split('\n').sort()).toEqual(['1', '2', 'from a', 'from b']);
  });
});

describe('a fortnight', () => {
  const dav = useWebDav('apache');
  const TODOS = 12;

  it('of two computers loses no change and counts none twice', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: START });
    // A fixed seed makes every choice below repeatable. The calls share one sequence, so an added
    // or removed call changes all that follow.
    const pick = createRandom(7);
    const devices = [await createDevice('a', dav.account), await createDevice('b', dav.account)] as const;
    const [a, b] = devices;
    for (let index = 0; index < TODOS; index++) {
      const daily = index % 3 === 0 && ({ repeat_type: 'daily', due_date: '2026-05-04' } as const);
      a.todos.create({ sync_id: `${index}`, content: 'base', ...daily });
    }
    await syncInTurn(a, b);

    // The model of what must come out. Each change to a device is entered here too, without regard
    // to syncing.
    const expected = Array.from({ length: TODOS }, () => ({
      words: new Set<string>(),
      seconds: 0,
      days: new Set<string>(),
      is_important: 0,
    }));
    /** A flag and a day's tick belong to one of the computers, or the later one would rightly win. */
    const change = (device: TestDevice, word: string) => {
      const index = pick(TODOS);
      const [todo, outcome] = [device.todos.findBySyncId(`${index}`) as TodoRecord, expected[index]];
      if (!outcome) return;
      const today = new Date().toISOString().slice(0, 10);
      const isOwn = device === devices[(index + Number(today.slice(8))) % 2];
      const kind = pick(5);
      if (kind === 0) {
        device.todos.addFocusTime(todo.id, 1500);
        outcome.seconds += 1500;
      } else if (kind === 1 && device === devices[index % 2]) {
        // Only the owner changes this flag, so its local value is current and can be used to
        // predict the next one.
        outcome.is_important = 1 - todo.is_important;
        device.todos.update(todo.id, { is_important: todo.is_important ? 0 : 1 });
      } else if (kind === 2 && index % 3 === 0 && isOwn) {
        const columns = toggleCompletion(todo, today);
        if (!columns) return;
        device.todos.update(todo.id, columns);
        // A second toggle on the same day takes the tick back, so the model removes the day if it
        // is there and adds it otherwise.
        if (!outcome.days.delete(today)) outcome.days.add(today);
      } else {
        // Each word contains the step number and is therefore unique. It stands on a line of its
        // own, so a lost or doubled line can be found in the end.
        device.todos.update(todo.id, { description: `${todo.description}${word}\n` });
        outcome.words.add(word);
      }
    };

    // Fourteen days of twelve steps, one hour apart and beginning at 06:00 UTC.
    for (let step = 0; step < 14 * 12; step++) {
      const day = Math.floor(step / 12);
      const device = devices[pick(2)] ?? a;
      // For day 7 the clock of b is 30 hours behind: its first step falls on 10 May, 00:00,
      // instead of 11 May, 06:00. Its changes then look older than they are.
      const isClockWrong = device === b && day === 7;
      vi.setSystemTime(START + day * DAY_MS + (step % 12) * HOUR_MS - (isClockWrong ? 30 * HOUR_MS : 0));
      const isOff = device === a && (day === 4 || day === 5);
      // About two steps in three change something. In the others the device syncs, except that b
      // is killed in the middle of a pass on days 3, 8 and 13.
      if (pick(3) > 0) change(device, `word ${step}`);
      else if (device === b && day % 5 === 3) await killInPass(device, pick);
      else if (!isOff) await device.sync();
    }
    vi.setSystemTime(START + 15 * DAY_MS);
    await syncInTurn(a, b);
    expect(b.state().todos).toEqual(a.state().todos);
    const found = expected.map((_, index) => a.todos.findBySyncId(`${index}`) as TodoRecord);
    // The words stay a list and are not reduced to a set, so a line that was merged in twice fails
    // the comparison.
    expect(
      found.map(({ description, focus_time_seconds: seconds, completions, is_important }) => ({
        words: description.split('\n').filter(Boolean).sort(),
        seconds,
        days: JSON.parse(completions),
        is_important,
      })),
    ).toEqual(
      expected.map(({ words, days, ...rest }) => ({
        ...rest,
        words: [...words].sort(),
        days: [...days].sort(),
      })),
    );
  });

  /** The engine gets no further than its first wait for another attempt. */
  async function killInPass(device: TestDevice, pick: (below: number) => number): Promise<void> {
    // The fault hits either kind of write, the first or the second of them, so that passes stop at
    // different points.
    dav.proxy.fail({ method: ['PUT', 'MOVE'][pick(2)], skip: pick(2) }, 'lose-reply');
    // Ends at the engine's first wait or when the pass finishes by itself. The promise returned by
    // wait stays pending, so a stopped pass does not continue, much like a process that has ended.
    await new Promise<unknown>((stopped) => {
      const wait = () => {
        stopped(null);
        return new Promise<void>(() => {});
      };
      device.restart({}, { wait }).performSync().then(stopped, stopped);
    });
    // Clears a fault that was not reached because the pass had too few writes.
    dav.proxy.reset();
    // A pass that hangs forever does not get to remove its lock, and the restarted engine must not
    // be held up by it. With force it does not matter if the file does not exist.
    rmSync(path.join(device.folder, 'sync-manifest.lock'), { force: true });
    device.restart();
  }
});

/** The same numbers in each run. */
function createRandom(seed: number): (below: number) => number {
  // The seed must not be zero or a multiple of the modulus, or the state would stay at zero. The
  // products stay far below 2 to the power of 53 and are exact.
  let state = seed;
  return (below) => {
    state = (state * 48271) % 2147483647;
    // The state is smaller than the modulus, so the result lies between 0 and below - 1. Seed 7
    // gives 7 × 48271 = 337897 first, a fraction of about 0.00016, and hence 0 for any small
    // range.
    return Math.floor((state / 2147483647) * below);
  };
}
