import { expect, it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { createRandom } from '../../utils/testRandom';
import { createDevice, later, syncInTurn, type TestDevice } from './testDevices';

const dav = useWebDav('apache');
const NOTES = ['1', '2', '3'];
const TEXT = '甲\n乙\n丙';

it.each([1, 6])(
  'loses no line that is written while computers join, passes run and passes are cut off (%i)',
  async (seed) => {
    const { below, pick } = createRandom(seed);
    const devices: TestDevice[] = [];
    const written: [place: string, line: string][] = [];
    const readPlace = (device: TestDevice, place: string) =>
      place === 'todo'
        ? device.todos.findBySyncId(place)?.description
        : device.notes.findBySyncId(place)?.content;
    const writeIn = (device: TestDevice) => {
      const place = pick([...NOTES, 'todo']);
      const lines = readPlace(device, place)?.split('\n');
      if (!lines) return; // It has not come yet.
      // The count only grows, so no line occurs twice: first a0, then perhaps b1.
      const line = `${device.name}${written.length}`;
      written.push([place, line]);
      // Nothing is removed here, so a line missing at the end was lost in synchronising.
      lines.splice(below(lines.length + 1), 0, line);
      const text = lines.join('\n');
      if (place !== 'todo') device.write(place, { content: text });
      else device.todos.update(device.todoId(place), { description: text, updated_at: later() });
    };
    /** One that fails is made up for by the next. */
    const syncWhileWriting = async (device: TestDevice) => {
      for (let count = 0; count < 4; count++)
        dav.proxy.fail({ method: pick(['GET', 'PUT']), skip: below(6) }, () => writeIn(device));
      await device.engine.performSync().catch(() => {});
      // Failures that the pass did not reach must not hit the next device.
      dav.proxy.reset();
    };
    const cutOff = async (device: TestDevice) => {
      dav.proxy.fail({ method: pick(['GET', 'PUT', 'MOVE']), skip: below(6) }, 'drop');
      await device.cutOffPass();
      dav.proxy.reset();
    };

    for (const name of ['a', 'b', 'c']) {
      const joining = await createDevice(name, dav.account);
      devices.push(joining);
      if (name === 'a') {
        // Only the first device creates the texts; the others have to receive them before they can
        // write.
        for (const id of NOTES) joining.write(id, { content: TEXT });
        joining.todos.create({ sync_id: 'todo', content: 'todo', description: TEXT, updated_at: later() });
      }
      await syncWhileWriting(joining);
      for (const device of [joining, pick(devices)]) writeIn(device);
      for (let turn = 0; turn < 7; turn++) {
        const device = pick(devices);
        for (let count = below(3); count > 0; count--) writeIn(device);
        // One turn in six is cut off, five in nine synchronise, and in the rest edits pile up.
        if (below(6) === 0) await cutOff(device);
        else if (below(3) > 0) await syncWhileWriting(device);
      }
    }
    // Who was cut off has to finish before the others can read all texts.
    for (const device of devices) await device.engine.performSync();
    await syncInTurn(...devices);
    for (const device of devices) {
      // Whole lines are compared, so a10 does not pass for a1, and a missing text counts as lost.
      const lost = written.filter(([place, line]) => !readPlace(device, place)?.split('\n').includes(line));
      expect(lost, device.name).toEqual([]);
      expect(device.state().notes).toEqual(devices[0]?.state().notes);
    }
  },
);
