/*
 * Changes notes on several devices at random and checks that no piece of them gets lost. The first
 * test keeps its own record of the pieces that must survive while three devices edit, sync and are
 * cut off; the second compares outlines changed on two sides; the third writes while passes are
 * running. All of them start from a state that the devices share and end with rounds of syncing,
 * after which the devices must agree. Seeds make the random choices, though not the timing of the
 * third test, repeatable.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { findFaults, Outline } from '../../utils/joining/testOutlines';
import { createRandom } from '../../utils/testRandom';
import { createDevice, later, syncInTurn, type TestDevice } from './testDevices';

const dav = useWebDav('apache');

interface Shape {
  readonly id: string;
  readonly color: string;
  readonly x: string;
}

/** What stands in a note, each piece with its place. A place can hold one piece, but the text and the tags hold many. */
function listPieces({
  title,
  category,
  tags,
  content,
  note_type,
}: NoteRecord): [place: string, piece: string][] {
  // The content of a whiteboard is JSON, so its pieces are the fields of its shapes; other notes
  // are taken line by line.
  const shapes: Shape[] = note_type === 'whiteboard' ? JSON.parse(content).elements : [];
  return [
    ['title', title],
    ['category', category],
    ...tags.split(',').map((tag): [string, string] => ['tags', tag]),
    ...shapes.flatMap(({ id, color, x }): [string, string][] => [
      [`${id} color`, color],
      [`${id} x`, x],
    ]),
    ...(note_type === 'whiteboard' ? [] : content.split('\n')).map((line): [string, string] => [
      'text',
      line,
    ]),
  ];
}

it.each([1, 2])('loses no change of three devices that change all at random (%i)', async (seed) => {
  const { below, pick } = createRandom(seed);
  const devices = await Promise.all(['a', 'b', 'c'].map((name) => createDevice(name, dav.account)));
  const [first] = devices as [TestDevice];
  const shapes = ['s1', 's2'].map((id): Shape => ({ id, color: 'red', x: '0' }));
  const board = { note_type: 'whiteboard', content: JSON.stringify({ elements: shapes }) } as const;
  const ids = ['1', '2', '3', '4', 'board'];
  for (const id of ids)
    first.write(id, { title: 't', tags: 'x', content: '1\n2\n3\n4', ...(id === 'board' && board) });
  await syncInTurn(...devices);

  /** By note and place, what nobody has replaced in its knowledge. */
  const standing = new Map<string, Set<string>>();
  // Takes out the piece that the device saw and puts in the new one. If a turns the title "t" into
  // "a1.2" and b, still seeing "t", makes it "b2.1", both stand and either may win. Had b seen
  // "a1.2", only "b2.1" would be left.
  const expectPiece = (place: string, piece: string, replaced?: string) => {
    const pieces = standing.get(place) ?? new Set();
    pieces.delete(replaced ?? '');
    standing.set(place, pieces.add(piece));
  };
  const change = (device: TestDevice, piece: string) => {
    const note = device.note(pick(ids));
    const [place, replaced] = pick(listPieces(note));
    // Tags are only ever added. Half of the changes to text add a line, the others replace one.
    const isAdded = place === 'tags' || (place === 'text' && below(2) === 0);
    expectPiece(`${note.sync_id} ${place}`, piece, isAdded ? undefined : replaced);
    if (place === 'title' || place === 'category') device.write(note.sync_id, { [place]: piece });
    else if (place === 'tags') device.write(note.sync_id, { tags: `${note.tags},${piece}` });
    else if (place === 'text') {
      const lines = note.content.split('\n');
      // The new line goes in before the chosen one, or takes its place when one line is removed.
      lines.splice(lines.indexOf(replaced), isAdded ? 0 : 1, piece);
      // Links that follow a title leave the time of their note as it is.
      const { updated_at } = note;
      // Two in three changes to text keep the old time, so the merge can't rely on times to notice
      // them.
      device.write(note.sync_id, { content: lines.join('\n'), ...(below(3) > 0 && { updated_at }) });
    } else {
      const [id, field = ''] = place.split(' ');
      const elements = (JSON.parse(note.content).elements as Shape[]).map((shape) =>
        shape.id === id ? { ...shape, [field]: piece } : shape,
      );
      device.write(note.sync_id, { content: JSON.stringify({ elements }) });
    }
  };
  const stopPass = async (device: TestDevice) => {
    // The server may have carried out the PUT or MOVE although the device never hears of it. The
    // next pass has to cope with either outcome.
    dav.proxy.fail({ method: pick(['PUT', 'MOVE']), skip: below(3) }, 'lose-reply');
    await device.cutOffPass();
    dav.proxy.reset();
  };

  for (let turn = 1; turn <= 20; turn++) {
    const device = pick(devices);
    for (let count = below(5); count > 0; count--) change(device, `${device.name}${turn}.${count}`);
    // Turns 10 and 20 are cut off. In the others the device syncs two times out of three, so that
    // changes pile up on several devices.
    if (turn % 10 === 0) await stopPass(device);
    else if (below(3) > 0) await device.engine.performSync();
  }
  // Who was stopped has to finish before the others can read all texts.
  for (const device of devices) await device.engine.performSync();
  await syncInTurn(...devices);

  for (const device of devices) expect(device.state().notes).toEqual(first.state().notes);
  for (const [where, pieces] of standing) {
    // The key "board s1 color" gives the note "board" and the place "s1 color".
    const [id = '', ...place] = where.split(' ');
    const found = listPieces(first.note(id))
      .filter(([name]) => name === place.join(' '))
      .map(([, piece]) => piece);
    // A list must contain all pieces that stand, and may hold older ones too. A place for one
    // piece must hold one of those that stand, whichever won.
    const isList = place[0] === 'text' || place[0] === 'tags';
    if (isList) expect(found, where).toEqual(expect.arrayContaining([...pieces]));
    else expect([...pieces], where).toEqual(expect.arrayContaining(found));
  }
});

it('keeps each item of lists and tables that two devices change at random, once', async () => {
  const random = createRandom(3);
  const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
  const notes = Array.from({ length: 40 }, (_, index) => ({ id: `${index}`, base: Outline.create(random) }));
  for (const { id, base } of notes) a.write(id, { title: id, content: base.write() });
  await syncInTurn(a, b);

  const changed = notes.map(({ id, base }) => {
    const copies = [base.copy('a'), base.copy('b')] as const;
    // Each copy gets 1 to 4 changes, made from the base that both devices already have.
    for (const copy of copies) for (let count = 1 + random.below(4); count > 0; count--) copy.change();
    for (const [index, device] of [a, b].entries()) device.write(id, { content: copies[index]?.write() });
    return { id, base, copies };
  });
  await syncInTurn(a, b);
  expect(b.state().notes).toEqual(a.state().notes);
  // Both devices were just found equal, so looking at the notes of a is enough.
  for (const { id, base, copies } of changed)
    expect(findFaults(a.note(id).content, base, copies), id).toEqual([]);
});

it('loses no line of two devices that write and synchronise at the same time', async () => {
  for (let seed = 1; seed <= 6; seed++) {
    dav.reset();
    const { below } = createRandom(seed);
    const devices = await Promise.all(['a', 'b'].map((name) => createDevice(`${name}${seed}`, dav.account)));
    const linesOf = (device: TestDevice) =>
      [device.note('n').content, device.todos.findById(device.todoId('t'))?.description ?? ''].map((text) =>
        text.split('\n'),
      );
    devices[0]?.write('n', { content: '1\n2\n3' });
    devices[0]?.todos.create({ sync_id: 't', content: 't', description: '1\n2\n3', updated_at: later() });
    await syncInTurn(...devices);
    const written = ['1', '2', '3'];
    const work = async (device: TestDevice) => {
      for (let turn = 0; turn < 8; turn++) {
        const line = `${device.name} ${turn}`;
        written.push(line);
        // Nothing is awaited between reading the lines and writing them. Otherwise a pass could
        // bring in lines of the other device meanwhile, and this write would wipe them out.
        const [content, description] = linesOf(device).map((lines) =>
          lines.toSpliced(below(lines.length), 0, line).join('\n'),
        );
        device.write('n', { content });
        device.todos.update(device.todoId('t'), { description, updated_at: later() });
        await sleep(below(40));
        await device.engine.performSync().catch(() => {}); // the other one is just writing
      }
    };
    await Promise.all(devices.map(work));
    for (const device of devices) await device.engine.performSync();
    await syncInTurn(...devices);
    // Sorting leaves the order open, but the lengths must match: 3 first lines and 8 from each
    // device make 19, so a doubled line fails too.
    for (const lines of devices.flatMap(linesOf)) expect(lines.sort()).toEqual(written.sort());
  }
});
