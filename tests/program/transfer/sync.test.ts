import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, it } from 'vitest';
import type { NoteHistory } from '../../../common/types/notes/noteHistory';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startDesktop } from '../../support/desktop';
import { useWebDav } from '../../support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../support/peers/webdavServer';
import { RICH_TEXT } from '../../support/screens/editors';
import { type SyncDevice, startSyncDevice } from '../../support/screens/syncDevice';
import { waitFor } from '../../support/waitFor';

const PICTURE =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

let a: SyncDevice;
let b: SyncDevice;
beforeAll(async () => {
  [a, b] = await Promise.all([
    startSyncDevice(),
    startDesktop().then((desktop) => startSyncDevice({ desktop })),
  ]);
});

const row = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title }).first();

// The two computers move from one server to the other.
describe.each(WEBDAV_SERVERS)('two computers through %s', (kind) => {
  const dav = useWebDav(kind);
  const title = `旅行 ${kind}`;

  it('come to the same notes and todos, show them in open editors, and then write nothing', async () => {
    const picture = await a.program.page.evaluate<string>(
      `appBridge.images.saveFromBuffer(Uint8Array.from(atob('${PICTURE}'), (c) => c.charCodeAt(0)), '图.png')
        .then(({ data }) => data)`,
    );
    await a.ask('notes.create', { title, content: `第一稿\n\n![图](${picture})` });
    await a.ask('notes.create', { title: `空白板 ${kind}`, note_type: 'whiteboard' });
    await a.ask('notes.create', { title: `教案 ${kind}` });
    await a.ask('todos.create', { content: `甲 ${kind}` });
    await b.ask('todos.create', { content: `乙 ${kind}` });
    await a.connect(dav.account);
    let isListed = false;
    dav.proxy.fail({ method: 'GET', path: /todos/ }, async () => {
      await row(b.program.page, title).waitFor(); // The pass goes on for as long as that takes.
      isListed = true;
    });
    await b.connect(dav.account);
    expect(isListed).toBe(true);
    // The path in the note is relative to the data folder, and b must have the same bytes under
    // the same path as a.
    expect(readFileSync(path.join(b.program.userDataFolder, picture), 'base64')).toBe(PICTURE);

    // What is typed is saved before the pass reads.
    const { page } = b.program;
    await row(page, title).click();
    await page.locator(RICH_TEXT).getByText('第一稿').click();
    await page.keyboard.type('!');
    await page.locator(RICH_TEXT).blur();
    await b.sync();
    await a.sync();
    expect((await a.findNote(title)).content).toContain('!');

    await b.ask('createNoteWindow', (await b.findNote(title)).id);
    const window = await waitFor('the note window', () =>
      page
        .context()
        .pages()
        .find((other) => other.url().includes('type=note')),
    );
    await window.locator(RICH_TEXT).waitFor();
    await a.edit(title, { content: '第二稿' });
    await a.sync();
    // The refused MOVE makes this pass of b fail, yet the second draft it fetched before that must
    // still appear in the open note window.
    dav.proxy.fail({ method: 'MOVE' }, 403);
    // Without something of its own to publish, b might never send the MOVE that is to be refused.
    await b.ask('notes.create', { title: `so that it publishes to ${kind}`, content: 'text' });
    await expect(b.sync()).rejects.toThrow('权限不足');
    await expect.poll(() => window.locator(RICH_TEXT).textContent()).toBe('第二稿');
    await window.evaluate('setTimeout(() => appBridge.window.close())');
    await window.waitForEvent('close');

    // The chosen text reaches the editor that is being written in, and the one that loses a conflict becomes a version.
    await b.sync();
    await page.locator(RICH_TEXT).getByText('第二稿').click();
    await page.keyboard.type('乙的');
    // b has typed into the paragraph without syncing, and a now changes the same paragraph, so the
    // next pass of b meets two versions of it.
    await a.edit(title, { content: '第二稿甲的' });
    await a.sync();
    // The sync and the click are started together, as the dialog has to be answered while the sync
    // is still being awaited.
    await Promise.all([b.sync(), page.getByRole('button', { name: '使用远程版本' }).click()]);
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await expect.poll(() => page.locator(RICH_TEXT).textContent()).toBe('第二稿甲的');
    const { id } = await b.findNote(title);
    const { versions } = await b.ask<NoteHistory>('notes.versions', id);
    expect(await b.ask('notes.version', id, versions[0]?.id)).toMatchObject({
      content: expect.stringContaining('乙的'),
    });

    // One that arrives while the user is typing is joined with what they write.
    await a.edit(title, { content: '第二稿甲的\n\n甲又写的' });
    await a.sync();
    // The keystroke falls between the start of the pass and the arrival of the note's remote text.
    dav.proxy.fail({ method: 'GET', path: /notes\// }, async () => {
      await page.locator(RICH_TEXT).click();
      await page.keyboard.type('!');
    });
    await b.sync();
    await page.keyboard.type('?');
    await b.sync();
    // With the s flag the dots run across line breaks, so the old paragraph, the typed mark and
    // the new paragraph of a must all be there, in this order.
    expect((await b.findNote(title)).content).toMatch(/^第二稿甲的.*!.*甲又写的/s);
    await a.sync();

    // A link that was written before the new title came follows it as well.
    await b.ask('notes.create', { title: `复习 ${kind}`, content: `[[教案 ${kind}]]` });
    await a.edit(`教案 ${kind}`, { title: `新教案 ${kind}` });
    // One that was written after it is for another note, which is still to come.
    const later = `再写一篇 [[教案 ${kind}]]`;
    await a.ask('notes.create', { title: `备课 ${kind}`, content: later });
    await a.ask('todos.create', { content: later });
    await a.sync();
    await b.sync();
    await expect.poll(async () => (await b.findNote(`复习 ${kind}`)).content).toBe(`[[新教案 ${kind}]]`);
    // One more pass on each side gives a late rewriting of the link the chance to show itself
    // before the texts are compared.
    await b.sync();
    await a.sync();
    expect((await b.findNote(`备课 ${kind}`)).content).toBe(later);
    expect((await b.ask<TodoRecord[]>('todos.getAll')).map(({ content }) => content)).toContain(later);

    await a.ask('notes.delete', (await a.findNote(title)).id);
    await a.sync();
    await b.sync();
    await expect.poll(() => page.getByText('甲的').count()).toBe(0);

    // Not unused is a picture that a new note of another computer shows.
    await a.ask('notes.create', { title: `相册 ${kind}`, content: `![图](${picture})` });
    await a.sync();
    await b.ask('notes.permanentDelete', id);
    await b.ask('sync.cleanupUnusedImages', 0);
    expect(readFileSync(path.join(b.program.userDataFolder, picture), 'base64')).toBe(PICTURE);
    // No sync of b is called after a made the album note, yet both lists must be equal, so b has
    // to have fetched that note by itself by now.
    expect(await readAll(a)).toEqual(await readAll(b));
    dav.proxy.reset();
    // The devices already agree, so these three passes may read from the server but must not write
    // to it.
    for (const device of [b, a, b]) await device.sync();
    expect(dav.proxy.writes()).toEqual([]);
    await page.getByRole('button', { name: '全部就绪' }).waitFor();
  });
});

async function readAll(device: SyncDevice): Promise<string[]> {
  const notes = await device.readNotes();
  const todos = await device.ask<TodoRecord[]>('todos.getAll');
  return [...notes, ...todos].map(({ sync_id, content }) => `${sync_id} ${content}`).sort();
}
