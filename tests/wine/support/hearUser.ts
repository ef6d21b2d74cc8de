/*
 * Plays the user and the system against a listener in a second process and checks what it reports.
 * The script has two roles: with the argument holder it serves the listener, without it it forks
 * itself in that role, sends commands through callCommands and gathers the events in heard. User
 * makes the clicks and key presses, and direct calls ask Windows what it really holds. The tests
 * share one child and build on each other in order: the icon shown by one is deleted by the next,
 * and the last one ends the child.
 */
import assert from 'node:assert/strict';
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import type { DesktopEvents, MenuEntry } from '../../../core/shell/thread/protocol';
import { callCommands } from '../../../core/shell/thread/rpc';
import { loadSystemLibraries } from '../../../core/shell/thread/win32/libraries';
import { LISTENER_TITLE } from '../../../core/shell/thread/win32/listener/MessageWindow';
import { type HolderCommands, holdListener } from './holdListener';
import { User } from './User';

// Runs in the Windows build of Node.js. Another process has the icon and the keys, as the program does there.

if (process.argv[2] === 'holder') await holdListener();
else await testListener();

async function testListener(): Promise<void> {
  // With advanced serialization the pixels arrive as a Uint8Array; JSON would make a plain object
  // of them.
  const holder = fork(fileURLToPath(import.meta.url), ['holder'], { serialization: 'advanced' });
  // Never emptied, so hears returns without acting when the same news has come before.
  const heard: string[] = [];
  const port = {
    postMessage: (message: object) => holder.send(message),
    on: (event: string, listener: (message: unknown) => void) => holder.on(event, listener),
  };
  const program = callCommands<HolderCommands, DesktopEvents>(port, (event, payload) => {
    heard.push(`${event} ${JSON.stringify(payload)}`);
  });
  /** Does it again and again: on a busy computer a click can come before the icon. */
  const hears = async (news: string, act: () => unknown) => {
    // A hundred pauses of 200 ms give the news at least 20 seconds.
    for (let tries = 0; tries < 100 && !heard.includes(news); tries++) {
      await act();
      await sleep(200);
    }
    assert(heard.includes(news), `Heard ${heard.join(', ')}, not ${news}`);
  };
  const { koffi, shell32, user32 } = await loadSystemLibraries();
  const user = await User.come();
  // Does nothing but wait: the child tells this once it serves commands.
  await hears('started {}', () => {});

  test('gives a key once, and hears it', async () => {
    const [CONTROL, SHIFT, N, K] = [0x11, 0x10, 0x4e, 0x4b];
    const take = user32<(...args: number[]) => number>('int RegisterHotKey(uintptr, int, uint, uint)');
    const MOD_CONTROL = 2;
    // This process takes Control+K first, so the listener's wish for the same key has to be
    // refused.
    assert.equal(take(0, 1, MOD_CONTROL, K), 1);
    assert.equal(await program.registerShortcut('CmdOrCtrl+K'), false);
    assert.equal(await program.registerShortcut('CmdOrCtrl+Shift+N'), true);
    await hears('shortcutPressed {"accelerator":"CmdOrCtrl+Shift+N"}', () => user.press(CONTROL, SHIFT, N));
    await program.unregisterShortcut('CmdOrCtrl+Shift+N');
    // Succeeds only if the listener has really given the key back. 2 | 4 is Control with Shift.
    assert.equal(take(0, 2, MOD_CONTROL | 4, N), 1);
  });

  const item = (id: number, label: string): MenuEntry => ({ type: 'item', id, label, isEnabled: true });
  // Four bytes to a pixel, 4096 in all, each 255.
  const icon = { width: 32, height: 32, pixels: new Uint8Array(32 * 32 * 4).fill(255) };
  const menu: MenuEntry[] = [item(4, '显示'), { type: 'separator' }, item(7, '退出')];
  const openMenu = async () => {
    for (let tries = 0; tries < 20; tries++) if (await user.openTrayMenu()) return;
    assert.fail('No menu');
  };

  test('shows an icon that can be clicked and has a menu', async () => {
    assert.equal(await program.isTrayShown(), false);
    assert.equal(await program.showTray({ icon, toolTip: '笔记', menu }), true);
    assert.equal(await program.isTrayShown(), true);
    await hears('trayClicked {"isDouble":true}', () => user.doubleClickTray());
    // The lowest entry is the one with id 7, below the separator.
    await hears('menuItemClicked {"id":7}', () => user.chooseLastFromTray());
  });

  test('puts the icon into a new task bar', () => {
    const find = user32<(kind: null, title: string) => number>('uintptr FindWindowW(str16, str16)');
    const window = find(null, LISTENER_TITLE);
    // The size has to match what Windows expects. With 8-byte handles, size lies at 0, window at 8
    // and id at 16; the remaining 952 bytes reach from 20 to 972, and alignment to 8 makes that
    // 976, as given below.
    koffi.struct('ICON', {
      ...{ size: 'uint32', window: 'uintptr', id: 'uint' },
      more: koffi.array('uint8', 952),
    });
    const change = shell32<(action: number, icon: object) => number>('int Shell_NotifyIconW(uint32, ICON *)');
    const icon = { size: 976, window, id: 1 };
    const [MODIFY, DELETE] = [1, 2];
    // Takes the icon away without the listener's knowledge, as when a task bar is lost. Window and
    // id together name the icon, and the failing change proves that it is gone.
    assert.equal(change(DELETE, icon), 1);
    assert.equal(change(MODIFY, icon), 0);
    const name = user32<(name: string) => number>('uint RegisterWindowMessageW(str16)')('TaskbarCreated');
    const send = user32<(...args: number[]) => number>('intptr SendMessageW(uintptr, uint, uintptr, intptr)');
    // Sending, unlike posting, returns after the window has handled the message, so the icon can
    // be checked at once.
    send(window, name, 0, 0);
    assert.equal(change(MODIFY, icon), 1);
  });

  test('goes while its menu is open', async () => {
    await openMenu();
    await program.removeTray();
    assert.equal(await program.isTrayShown(), false);
    await program.showTray({ icon, toolTip: '', menu });
    await openMenu();
    holder.disconnect(); // it exits without a word to the listener
    // Exit code 0 and no signal: the child ended by itself. Waiting begins in the same turn as the
    // disconnect, so the exit cannot be missed.
    assert.deepEqual(await once(holder, 'exit'), [0, null]);
  });
}
