import { appendFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { createRandom } from '../../utils/testRandom';
import { createDevice, syncInTurn, type TestDevice } from './testDevices';

const dav = useWebDav((process.env.KIND ?? 'rclone') as 'rclone');
const say = (t: string) => appendFileSync(process.env.OUT ?? '/tmp/v3/race.log', `${t}\n`);
/**
 * SEEDS is "from,to", both included: "5,5" runs seed 5 alone, while "5" runs 5 to 30, as the
 * missing end falls back to its default.
 */
const [from = 1, to = 30] = (process.env.SEEDS ?? '1,30').split(',').map(Number);
it('race', async () => {
  let bad = 0;
  for (let seed = from; seed <= to; seed++) {
    dav.reset();
    // Both devices draw from this one sequence, so who gets which number depends on how their
    // awaits interleave. The same seed need not repeat the same run.
    const { below } = createRandom(seed * 31);
    const [a, b] = [
      await createDevice(`a${seed}`, dav.account),
      await createDevice(`b${seed}`, dav.account),
    ] as [TestDevice, TestDevice];
    a.write('n', { title: 't', content: '0\n1\n2\n3\n4\n5' });
    // Both need the note before the race, so that their changes start from a common text.
    await syncInTurn(a, b);
    const words: string[] = [];
    const log: string[] = [];
    const work = async (d: TestDevice) => {
      for (let i = 0; i < 8; i++) {
        for (let k = below(3); k > 0; k--) {
          // Unique within a seed, as the count of faults requires: a3.2 comes from device a in
          // pass 3 with k at 2.
          const w = `${d.name[0]}${i}.${k}`;
          words.push(w);
          const lines = d.note('n').content.split('\n');
          // The 1 keeps the first line on top; new words go in somewhere below it or at the end.
          lines.splice(1 + below(lines.length), 0, w);
          d.write('n', { content: lines.join('\n') });
        }
        // Taken after this device's own edits. It makes no others until the sync is over, so a
        // line missing afterwards was removed by the sync.
        const before = d.note('n').content.split('\n');
        await sleep(below(40));
        // A rejected sync becomes a failed result, so that the remaining passes still run and the
        // log shows the error.
        const r = await d.engine.performSync().catch((e) => ({ success: false, errorDetails: [String(e)] }));
        const after = d.note('n').content.split('\n');
        const gone = before.filter((l) => !after.includes(l));
        log.push(
          `${d.name} pass ${i} ${r.success} ${gone.length ? `LOSES ${gone}` : ''} ${JSON.stringify((r as { errorDetails?: unknown }).errorDetails).slice(0, 150)}`,
        );
      }
    };
    await Promise.all([work(a), work(b)]);
    // One device after the other, with failures ignored: changes left over from the race get four
    // rounds to reach both sides before the comparison.
    for (let i = 0; i < 4; i++) for (const d of [a, b]) await d.engine.performSync().catch(() => undefined);
    const [ta, tb] = [a.note('n').content, b.note('n').content];
    // Not exactly one catches a lost word (0) as well as a doubled one (2). Looking at one device
    // is enough, because a difference between the two counts as bad by itself.
    const faults = words.filter((w) => ta.split('\n').filter((l) => l === w).length !== 1);
    if (faults.length || ta !== tb) {
      bad++;
      say(`${seed} ${ta === tb ? 'alike' : 'DIFFERENT'} ${faults} \n${log.join('\n')}`);
    }
  }
  say(`${from}-${to}: ${bad} bad`);
}, 900_000);

it('race of todos', async () => {
  let bad = 0;
  for (let seed = from; seed <= to; seed++) {
    dav.reset();
    const { below } = createRandom(seed * 37);
    const [a, b] = [
      await createDevice(`a${seed}`, dav.account),
      await createDevice(`b${seed}`, dav.account),
    ] as [TestDevice, TestDevice];
    const { later } = await import('./testDevices');
    const time = later();
    a.todos.create({
      sync_id: 't',
      content: 'todo',
      description: '0\n1\n2\n3',
      created_at: time,
      updated_at: time,
    } as never);
    await syncInTurn(a, b);
    const words: string[] = [];
    const made: string[] = [];
    const log: string[] = [];
    const work = async (d: TestDevice) => {
      for (let i = 0; i < 8; i++) {
        for (let k = below(3); k > 0; k--) {
          const w = `${d.name[0]}${i}.${k}`;
          words.push(w);
          const todo = d.todos.findBySyncIdIncludeDeleted('t');
          const lines = (todo?.description ?? '').split('\n');
          lines.splice(1 + below(lines.length), 0, w);
          d.todos.update(d.todoId('t'), { description: lines.join('\n'), updated_at: later() } as never);
          if (below(3) === 0) {
            const at = later();
            d.todos.create({ sync_id: `n${w}`, content: w, created_at: at, updated_at: at } as never);
            made.push(w);
          }
        }
        const before = d.todos.findBySyncIdIncludeDeleted('t')?.description?.split('\n') ?? [];
        await sleep(below(40));
        const r = await d.engine.performSync().catch((e) => ({ success: false, errorDetails: [String(e)] }));
        const after = d.todos.findBySyncIdIncludeDeleted('t')?.description?.split('\n') ?? [];
        const gone = before.filter((l) => !after.includes(l));
        log.push(
          `${d.name} pass ${i} ${r.success} ${gone.length ? `LOSES ${gone}` : ''} ${JSON.stringify((r as { errorDetails?: unknown }).errorDetails).slice(0, 150)}`,
        );
      }
    };
    await Promise.all([work(a), work(b)]);
    for (let i = 0; i < 4; i++) for (const d of [a, b]) await d.engine.performSync().catch(() => undefined);
    const text = (d: TestDevice) => d.todos.findBySyncIdIncludeDeleted('t')?.description ?? '';
    const faults = words.filter(
      (w) =>
        text(a)
          .split('\n')
          .filter((l) => l === w).length !== 1,
    );
    // Being absent on one device is enough to count as missing.
    const missing = made.filter((w) => [a, b].some((d) => !d.todos.findBySyncIdIncludeDeleted(`n${w}`)));
    if (faults.length || missing.length || text(a) !== text(b)) {
      bad++;
      say(
        `todos ${seed} ${text(a) === text(b) ? 'alike' : 'DIFFERENT'} ${faults} missing ${missing}\n${log.join('\n')}`,
      );
    }
  }
  say(`todos ${from}-${to}: ${bad} bad`);
}, 900_000);
