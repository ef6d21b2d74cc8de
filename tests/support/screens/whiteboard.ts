import type { Locator, Page } from 'playwright-core';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { WhiteboardScene } from '../../../common/types/notes/whiteboard';
import { waitFor } from '../waitFor';
import { waitForBridge } from '../waitForBridge';

/** A place on the canvas, from its top left corner. */
type Spot = readonly [x: number, y: number];

/** A window that shows whiteboards, used as a person would. The interface has to be the Chinese one. */
export class WhiteboardWindow {
  readonly canvas: Locator;

  constructor(readonly page: Page) {
    this.canvas = page.locator('[data-whiteboard-editor] canvas.interactive');
  }

  /** Answers its id. */
  async create(title: string, content: string | object = ''): Promise<number> {
    const text = typeof content === 'string' ? content : JSON.stringify(content);
    return (await this.ask<NoteRecord>('create', { title, content: text, note_type: 'whiteboard' })).id;
  }

  async select(title: string): Promise<void> {
    const row = this.page.getByRole('listitem').filter({ hasText: title }).first();
    // The list draws only what is in sight.
    await waitFor(`the row of ${title}`, async () => (await row.isVisible()) || this.scrollList());
    await row.click();
  }

  async open(title: string): Promise<void> {
    await this.select(title);
    await this.page.locator(`input[value="${title}"]`).waitFor();
    await this.page.getByRole('toolbar', { name: '白板绘图工具' }).waitFor();
    // Until the board has drawn itself, presses go to what was shown before.
    await this.canvas.hover({ trial: true });
  }

  async drawRectangle(from: Spot, to: Spot): Promise<void> {
    await this.page.getByRole('button', { name: '矩形' }).click();
    await this.drag(from, to);
  }

  async drag(from: Spot, to: Spot, steps = 4): Promise<void> {
    const { mouse } = this.page;
    const { x, y } = (await this.canvas.boundingBox()) ?? { x: 0, y: 0 };
    await mouse.move(x + from[0], y + from[1]);
    await mouse.down();
    await mouse.move(x + to[0], y + to[1], { steps });
    await mouse.up();
  }

  /** Leaves the dialog to close by itself, or to show what is wrong. */
  async insert(entry: 'Mermaid 图表' | 'SVG 源码', source: string): Promise<void> {
    await this.page.getByRole('button', { name: '更多工具与成图' }).click();
    await this.page.getByRole('menuitem', { name: entry }).click();
    await this.submit(source);
  }

  async submit(source: string): Promise<void> {
    const dialog = this.page.getByRole('dialog');
    await dialog.getByRole('textbox').fill(source);
    await dialog.getByRole('button').last().click();
  }

  /** Saves what is pending, as closing the window would. */
  async save(): Promise<void> {
    await this.page.evaluate('__flushEditorSaves()');
  }

  async readContent(id: number): Promise<string> {
    return (await this.ask<NoteRecord>('getById', id)).content ?? '';
  }

  async readScene(id: number): Promise<WhiteboardScene> {
    return JSON.parse((await this.readContent(id)) || '{"elements":[]}');
  }

  /** As another window or the assistant would. */
  async write(id: number, content: string): Promise<void> {
    await this.ask('update', id, { content });
  }

  /** To its next part, and from the end to its start. */
  private async scrollList(): Promise<undefined> {
    const scroller = this.page.getByRole('list', { name: '笔记' }).locator('..');
    await scroller.evaluate((list: Record<'scrollTop' | 'clientHeight' | 'scrollHeight', number>) => {
      const next = list.scrollTop + list.clientHeight;
      list.scrollTop = next < list.scrollHeight ? next : 0;
    });
  }

  private async ask<Data>(member: string, ...args: readonly unknown[]): Promise<Data> {
    await waitForBridge(this.page);
    const call = `appBridge.notes.${member}(...${JSON.stringify(args)})`;
    return (await this.page.evaluate<{ readonly data: Data }>(call)).data;
  }
}
