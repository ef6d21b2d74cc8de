import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import type { NoteHistory } from '../../../common/types/notes/noteHistory';
import { findFreePort } from '../../support/freePort';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';
import { WhiteboardWindow } from '../../support/screens/whiteboard';

/** As an earlier version or the assistant leaves it: the component completes it when it loads. */
const OLD_SCENE = JSON.stringify({
  elements: [
    { id: 'old', type: 'text', x: 400, y: 200, width: 60, height: 25, text: '旧的 old', fontSize: 20 },
  ],
  appState: { gridSize: null },
});

let program: Program;
let window: WhiteboardWindow;
const boards = { empty: 0, old: 0 };
const complaints: string[] = [];

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  window = new WhiteboardWindow(program.page);
  program.page.on('console', (message) => message.type() === 'error' && complaints.push(message.text()));
  boards.empty = await window.create('空画布');
  boards.old = await window.create('旧画布', OLD_SCENE);
});

afterAll(() => program.stop());

const readElements = async (id: number) => (await window.readScene(id)).elements;

it('saves what is drawn and moved into its own note, and leaves a board alone that was only opened', async () => {
  const savedX = async () => {
    await window.save();
    return Number((await readElements(boards.empty))[0]?.x);
  };
  await window.open('空画布');
  await window.drawRectangle([400, 200], [500, 300]);
  const drawn = await savedX();
  await window.drag([450, 250], [480, 250]);
  expect(await savedX()).toBe(drawn + 30);

  const { keyboard } = program.page;
  await keyboard.press('ArrowRight');
  expect(await savedX()).toBe(drawn + 31);
  await keyboard.press('Control+Z');
  expect(await savedX()).toBe(drawn + 30);
  await keyboard.press('ArrowRight');
  await window.open('旧画布');
  expect(await savedX()).toBe(drawn + 31);
  expect(await window.readContent(boards.old)).toBe(OLD_SCENE);

  const previews = path.join(program.userDataFolder, 'images', 'whiteboard-preview');
  await expect
    .poll(() => existsSync(previews) && readdirSync(previews))
    .toEqual([expect.stringMatching(/png$/)]);
});

it('leaves the former picture on the screen until the next board has drawn itself', async () => {
  const { page } = program;
  await page.evaluate(`{
    window.wasEmpty = false;
    let settledAt = performance.now();
    window.watch = setInterval(() => {
      const canvas = document.querySelector('[data-zezar-note-editor] canvas.interactive');
      const isDrawn = canvas?.checkVisibility({ opacityProperty: true });
      const isAway = !document.querySelector('[data-zezar-note-editor]');
      const isHeld = document.querySelector(':active-view-transition') !== null;
      if ((isDrawn || isAway) && !isHeld) settledAt = performance.now();
      // What takes a second from when the former picture is held may be seen unfinished.
      const isLate = performance.now() - settledAt > 900;
      window.wasEmpty ||= !isDrawn && !isAway && !isHeld && !isLate;
    });
  }`);
  for (const title of ['空画布', '旧画布']) await window.open(title);
  const rail = (view: string) => page.locator(`[data-tour="${view}"]`);
  await rail('todo').click();
  await page.locator('[data-zezar-note-editor]').waitFor({ state: 'detached' });
  const places = [await rail('notes').boundingBox(), await rail('profile').boundingBox()];
  await rail('notes').click();
  await page.locator('canvas.interactive').waitFor();
  await page.locator(':root:not(:has(:active-view-transition))').waitFor();
  expect(await page.evaluate('clearInterval(watch), wasEmpty')).toBe(false);

  // In a hurry, while the picture still stands.
  await rail('todo').click();
  await page.locator('[data-zezar-note-editor]').waitFor({ state: 'detached' });
  for (const place of places) await page.mouse.click((place?.x ?? 0) + 9, (place?.y ?? 0) + 9);
  await expect.poll(() => page.title()).toContain('首页');
  await rail('notes').click();
});

const askAssistant = (beginCommit = '() => {}') =>
  program.page.evaluate(`new Promise((resolve) => {
    const spec = { canvas: { type: 'text', props: { text: 'drawn' } } };
    const task = { throwIfCancelled() {}, beginCommit: ${beginCommit} };
    const detail = { noteId: '${boards.old}', spec, task, action: 'append', handled: false, resolve, reject: resolve };
    dispatchEvent(new CustomEvent('zezar:whiteboard-ai-generate', { detail }));
  }).then((end) => end.message ?? end.action)`);

it('adds what the assistant draws to what was written elsewhere', async () => {
  await window.write(boards.old, OLD_SCENE.replace('"old"', '"theirs"'));
  await window.save();
  await window.readContent(boards.old); // The core answers in order, so the editor has read it too.
  expect(await askAssistant()).toBe('append');
  expect(await readElements(boards.old)).toMatchObject([{ id: 'theirs' }, { text: 'drawn' }]);
  const { versions } = await program.page.evaluate<NoteHistory>(
    `appBridge.notes.versions(${boards.old}).then(({ data }) => data)`,
  );
  expect(versions).toHaveLength(2);

  await program.page.getByRole('button', { name: '撤销' }).click();
  await window.save();
  expect(await readElements(boards.old)).toMatchObject([{ id: 'theirs' }]);
});

it('keeps what the user draws while a drawing of the assistant is being written', async () => {
  const { page } = program;
  const answer = askAssistant(`() => {
    const { send } = WebSocket.prototype;
    const held = [];
    WebSocket.prototype.send = function (data) { held.push(() => send.call(this, data)); };
    window.letWrite = () => {
      WebSocket.prototype.send = send;
      for (const go of held) go();
    };
  }`);
  await page.waitForFunction(() => 'letWrite' in globalThis);
  await window.drawRectangle([300, 400], [400, 500]);
  await page.evaluate('letWrite()');
  expect(await answer).toBe('append');
  const types = async () => (await readElements(boards.old)).map(({ type }) => type);
  await expect.poll(() => window.save().then(types)).toEqual(['text', 'text', 'rectangle']);
  await window.drag([600, 550], [600, 550]); // puts the rectangle down, and with it the panel of its properties
});

it('makes elements of a flowchart with a subgraph, and a picture of a pie chart', async () => {
  const dialog = program.page.getByRole('dialog');
  const readAdded = async (kind: string) => {
    await dialog.waitFor({ state: 'detached' });
    return (await readElements(boards.old)).filter(({ customData }) =>
      JSON.stringify(customData)?.includes(kind),
    );
  };
  await window.insert(
    'Mermaid 图表',
    'flowchart LR\nsubgraph 前端\nA[9:00<br>开始] --> end[结束]\n登录\nB{<b>Decision</b>}\nend',
  );
  const readTexts = async () => (await readAdded('mermaid-native')).flatMap(({ text }) => text ?? []);
  expect((await readTexts()).sort()).toEqual(['9:00\n开始', 'Decision', '前端', '登录', '结束']);

  await window.insert('Mermaid 图表', 'sequenceDiagram\nautonumber\n甲->>+乙: 好\n乙-->>-甲: 行');
  expect((await readTexts()).slice(-2)).toEqual(['1', '2']);

  await window.insert('Mermaid 图表', 'classDiagram\n客户 "1" --> "*" 订单 : 下单');
  const added = await readAdded('mermaid-native');
  const [count, label] = ['1', '下单'].map((text) => added.findLast((element) => element.text === text));
  expect(Number(count?.y) + Number(count?.height)).toBeLessThanOrEqual(Number(label?.y));

  await window.insert('Mermaid 图表', 'pie\n"猫": 5');
  const [picture] = await readAdded('mermaid-image');
  const { fileMap } = await window.readScene(boards.old);
  expect(fileMap[String(picture?.fileId)]).toMatchObject({ fileName: expect.stringMatching(/\.svg$/) });
  expect(complaints).toEqual([]);
});

it('redraws a picture from its changed code, in its place and size, after a click with the right button', async () => {
  const { page } = program;
  const picture = (kind: string, x: number, customData: object) => ({
    ...{ id: kind, type: 'image', fileId: kind, x, y: 200, width: 120, height: 60 },
    customData: { kind: `${kind}-image`, ...customData },
  });
  const id = await window.create('源码图', {
    elements: [
      picture('svg', 300, { svgSource: '<svg/>' }),
      picture('mermaid', 500, { mermaidSource: 'pie\n"猫": 5' }),
      { id: 'above', type: 'ellipse', x: 500, y: 400, width: 20, height: 20 },
      {
        ...{ id: 'arrow', type: 'arrow', x: 560, y: 460, width: 0, height: 200 },
        points: [
          [0, 0],
          [0, -200],
        ],
        endBinding: { elementId: 'mermaid', focus: 0, gap: 1 },
      },
    ],
    appState: { scrollX: 0, scrollY: 0, zoom: { value: 1 } },
  });
  await window.open('源码图');
  const edit = async (x: number, entry: string, source: string) => {
    await window.canvas.click({ button: 'right', position: { x, y: 230 } });
    await page.getByRole('button', { name: entry }).click();
    await window.submit(source);
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  };
  await edit(360, '编辑 SVG 源码', '<svg viewBox="0 0 10 10"><text>新的</text></svg>');
  await edit(560, '编辑 Mermaid 源码', 'pie\n"狗": 5');

  const { elements, fileMap } = await window.readScene(id);
  expect(elements).toMatchObject([
    { id: 'svg', x: 300, width: 120, height: 60, customData: { svgSource: expect.stringContaining('新的') } },
    { id: 'mermaid', x: 500, width: 120, customData: { mermaidSource: expect.stringContaining('狗') } },
    { id: 'above' },
    { id: 'arrow', endBinding: { elementId: 'mermaid' } },
  ]);
  const [, diagram, , arrow] = elements;
  expect(Number(arrow?.y) - Number(arrow?.height)).toBeCloseTo(200 + Number(diagram?.height));
  expect(Object.keys(fileMap).sort()).toEqual(elements.flatMap(({ fileId }) => fileId ?? []).sort());
});

it('renders a proposal of the assistant, and changes nothing', async () => {
  await window.save();
  const before = await window.readContent(boards.old);
  const answer = await program.page.evaluate(
    `__zezarCanvasCheck({ name: 'update_whiteboard', args: { mermaid: 'flowchart LR\\nA[一] ~~~ B[二]' }, wantImage: true })`,
  );
  expect(answer).toMatchObject({
    summary: { mode: 'append', elements: 4, types: { rectangle: 2, text: 2 } },
    image: expect.stringMatching(/^data:image\/png/),
  });
  expect(await window.readContent(boards.old)).toBe(before);
});

it('keeps the words and both pictures of a text on the way to a whiteboard and back', async () => {
  const { page } = program;
  const pictures = ['red', 'blue'].map((fill) => `<svg xmlns="http://www.w3.org/2000/svg" fill="${fill}"/>`);
  const id = await page.evaluate<number>(`(async () => {
    const store = (svg) => appBridge.images.saveFromBuffer(new TextEncoder().encode(svg), 'a.svg');
    const [one, two] = await Promise.all(${JSON.stringify(pictures)}.map(store));
    const content = '# 标题\\n\\n![](' + one.data + ')\\n\\n- 一项\\n\\n![](app://' + two.data + ')';
    return (await appBridge.notes.create({ title: '往返', content })).data.id;
  })()`);
  const convertTo = async (name: string) => {
    await page.getByRole('group', { name: '笔记类型' }).getByRole('button', { name }).click();
    await page.getByRole('button', { name: '确认转换' }).click();
  };
  await window.select('往返');
  await page.locator(RICH_TEXT).waitFor();
  await convertTo('画布');
  await page.getByRole('toolbar', { name: '白板绘图工具' }).waitFor();
  expect((await readElements(id)).map(({ type }) => type)).toEqual(['text', 'image', 'text', 'image']);

  await convertTo('Markdown');
  await page.locator(`${RICH_TEXT} h1`).waitFor();
  await window.save();
  const withPictures = (await window.readContent(id)).replace(/!\[.*\]\((.*)\)/g, (_link, file) =>
    readFileSync(path.join(program.userDataFolder, file), 'utf8'),
  );
  expect(withPictures).toBe(`# 标题\n\n${pictures[0]}\n\n- 一项\n\n${pictures[1]}`);
});

it('saves what is drawn on an embedded board into that board, and leaves it on Escape', async () => {
  const { page } = program;
  await page.locator(`${RICH_TEXT} h1`).click();
  await page.getByRole('button', { name: '嵌入画布' }).click();
  await page.getByRole('dialog').getByText('空画布').dblclick();
  const embed = page.locator('[data-type="whiteboard-embed"]');
  await embed.getByRole('button', { name: '编辑', exact: true }).click();
  await embed.locator('.excalidraw:focus').waitFor(); // Letters are for the board, not for the text.
  await window.drawRectangle([300, 120], [380, 180]);
  await page.keyboard.press('Escape'); // Ends the selection of what was drawn.
  await embed.getByRole('button', { name: '完成', exact: true }).waitFor();
  await page.keyboard.press('Escape');
  await embed.getByRole('button', { name: '编辑', exact: true }).waitFor();
  await window.save();
  expect(await readElements(boards.empty)).toHaveLength(2);
  expect(complaints).toEqual([]);
});

it('saves as soon as the pointer leaves, for the board may be open elsewhere too', async () => {
  const { page } = program;
  await window.open('空画布');
  // Without timers no save comes by itself.
  await page.evaluate('window.keptTimer = setTimeout; window.setTimeout = () => 0; undefined');
  onTestFinished(() => page.evaluate<void>('void (window.setTimeout = keptTimer)'));
  await window.drawRectangle([550, 200], [600, 300]);
  await page.mouse.move(5, 300);
  await expect.poll(() => readElements(boards.empty)).toHaveLength(3);
});

async function drop(name: string, type: string, text: string): Promise<void> {
  const dataTransfer = await program.page.evaluateHandle(`{
    const files = new DataTransfer();
    files.items.add(new File(...${JSON.stringify([[text], name, { type }])}));
    files;
  }`);
  await window.canvas.dispatchEvent('drop', { dataTransfer });
}

it('lets no dropped file take the place of the board', async () => {
  const { page } = program;
  const id = await window.create('拖放', OLD_SCENE);
  await window.open('拖放');
  const scene = { type: 'excalidraw', elements: [{ id: 'b', type: 'ellipse', width: 9, height: 9 }] };
  await drop('scene.json', 'application/json', JSON.stringify(scene));
  await page.getByText('只能把图片拖入画布').waitFor();
  await drop('shapes.excalidrawlib', '', JSON.stringify(scene));

  const payload = `<!-- payload-start -->${btoa(JSON.stringify(scene))}<!-- payload-end -->`;
  const inside = `<!-- payload-type:application/vnd.excalidraw+json -->${payload}`;
  await drop('a.svg', 'image/svg+xml', `<svg xmlns="http://www.w3.org/2000/svg">${inside}</svg>`);
  await expect
    .poll(() => window.save().then(() => readElements(id)))
    .toMatchObject([{ id: 'old' }, { type: 'image' }]);
});

it('undoes a dropped picture and what was drawn after it one by one', async () => {
  const id = await window.create('撤销');
  await window.open('撤销');
  await drop('a.svg', 'image/svg+xml', '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60"/>');
  const picture = { type: 'image', fileId: expect.any(String) };
  const expectElements = (elements: readonly object[]) =>
    expect.poll(() => window.save().then(() => readElements(id))).toMatchObject(elements);
  await expectElements([picture]);
  await window.drawRectangle([500, 400], [600, 500]);
  await expectElements([picture, { type: 'rectangle' }]);
  for (const left of [[picture], []]) {
    await program.page.keyboard.press('Control+Z');
    await expectElements(left);
  }
});

it('undoes the link of a shape, the name of a frame and what was drawn after each one by one', async () => {
  const { page } = program;
  const id = await window.create('链接');
  await window.open('链接');
  await window.drawRectangle([300, 300], [400, 400]);
  await page.keyboard.press('f');
  await window.drag([500, 300], [700, 400]);
  const readNames = async () => {
    await window.save();
    return (await readElements(id)).map(({ link, name }) => link ?? name ?? '');
  };

  await window.canvas.click({ position: { x: 300, y: 350 }, button: 'right' });
  await page.getByText('新建链接', { exact: true }).click();
  await page.keyboard.type('https://a.example');
  await page.keyboard.press('Enter');
  await window.drawRectangle([300, 450], [400, 500]);
  await page.keyboard.press('Control+Z');
  expect(await readNames()).toEqual(['https://a.example', '']);

  await page.getByText('画框', { exact: true }).dblclick();
  await page.keyboard.type('登录');
  await page.keyboard.press('Enter');
  await window.drawRectangle([300, 450], [400, 500]);
  await page.keyboard.press('Control+Z');
  expect(await readNames()).toEqual(['https://a.example', '登录']);
  for (const left of [
    ['https://a.example', ''],
    ['', ''],
  ]) {
    await page.keyboard.press('Control+Z');
    expect(await readNames()).toEqual(left);
  }
});

it('moves a frame whose name was ended by Escape', async () => {
  const { page } = program;
  const id = await window.create('框');
  await window.open('框');
  await page.keyboard.press('f');
  await window.drag([500, 300], [700, 400]);
  await page.getByText('画框', { exact: true }).dblclick();
  await page.keyboard.type('首页');
  await page.keyboard.press('Escape');
  await window.drag([500, 350], [530, 350]);
  await window.save();
  expect(await readElements(id)).toMatchObject([{ name: '首页', x: 530 }]);
});

it('gives back by one undoing each what a press erased, with arrows just as they were drawn', async () => {
  const { keyboard } = program.page;
  const id = await window.create('箭头');
  await window.open('箭头');
  for (const x of [300, 500]) await window.drawRectangle([x, 300], [x + 80, 400]);
  await keyboard.press('a');
  await window.drag([385, 320], [495, 350]); // From beside one to beside the other.
  await window.save();
  const readPlaces = async () =>
    (await readElements(id)).map(({ type, x, y, points }) => ({ type, x, y, points }));
  const drawn = await readPlaces();
  expect(drawn).toMatchObject([{ type: 'rectangle' }, { type: 'rectangle' }, { type: 'arrow' }]);
  await keyboard.press('Control+A');
  await keyboard.press('Delete');
  await keyboard.press('Control+Z');
  await window.save();
  expect(await readPlaces()).toEqual(drawn);

  await keyboard.press('Escape');
  await window.drag([300, 350], [260, 380]);
  await window.drag([700, 500], [700, 500]); // Ends the selection, which is no step.
  await keyboard.press('Control+Z');
  await window.save();
  expect(await readPlaces()).toEqual(drawn);

  const readFrames = async () => (await readElements(id)).map(({ type, frameId }) => [type, frameId]);
  await keyboard.press('f');
  await window.drag([480, 280], [600, 420]);
  await window.save();
  const framed = await readFrames();
  expect(framed.filter(([, frameId]) => frameId)).toMatchObject([['rectangle', expect.any(String)]]);
  await keyboard.press('Delete');
  await window.open('空画布');
  await window.open('箭头');
  await program.page.getByTestId('button-undo').click();
  await window.save();
  expect(await readFrames()).toEqual(framed);

  for (const key of ['Delete', 'Control+X']) {
    await keyboard.press('Control+A');
    await keyboard.press(key);
    await window.save();
    expect(await readFrames()).toEqual([]);
    await keyboard.press('Control+Z');
    await window.save();
    expect(await readFrames()).toEqual(framed);
  }
});

it('leaves a drawing on the board whose frame alone is deleted, also where all there is stands in it', async () => {
  const { keyboard } = program.page;
  const elements = [
    { id: 'box', type: 'rectangle', frameId: 'frame', x: 400, y: 250, width: 80, height: 80 },
    { id: 'frame', type: 'frame', x: 350, y: 200, width: 300, height: 200 },
  ];
  const id = await window.create('画框', { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open('画框');
  await window.canvas.click({ position: { x: 350, y: 300 } });
  await keyboard.press('Delete');
  await window.save();
  expect(await readElements(id)).toMatchObject([{ id: 'box', frameId: null }]);

  await keyboard.press('Control+Z');
  await window.drag([300, 180], [700, 450]);
  await keyboard.press('Delete');
  await window.save();
  expect(await readElements(id)).toEqual([]);

  await keyboard.press('Control+Z');
  await keyboard.press('o');
  await window.drag([760, 460], [820, 500]);
  await window.drag([300, 180], [700, 450]);
  await keyboard.press('Delete');
  await window.save();
  expect(await readElements(id)).toMatchObject([{ type: 'ellipse' }]);
});

it('takes words and arrows along with boxes that are arranged, or grow with what is written in them', async () => {
  const { page } = program;
  const { keyboard } = page;
  const box = (id: string, x: number, y: number) => ({ id, type: 'rectangle', x, y, width: 100, height: 50 });
  const elements = [box('left', 250, 200), box('middle', 400, 250), box('right', 750, 300)];
  const id = await window.create('排列', { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open('排列');
  await keyboard.press('a');
  await window.drag([450, 306], [450, 500]);
  await keyboard.press('Escape');

  const expectTogether = async (place: object) => {
    await window.save();
    const scene = await readElements(id);
    const [middle, words, arrow] = ['rectangle', 'text', 'arrow'].map((type) => {
      const found = scene.find((one) => one.type === type && one.id !== 'left');
      const { x, y, height } = { x: 0, y: 0, height: 0, ...found };
      return { left: x, top: y, bottom: y + height, middle: y + height / 2 };
    });
    expect(middle).toMatchObject(place);
    expect(words?.middle).toBeCloseTo(middle?.middle ?? 0, 0);
    expect(Math.abs((arrow?.top ?? 0) - (middle?.bottom ?? 0) - 5)).toBeLessThan(5);
    expect(Math.abs((arrow?.left ?? 0) - (middle?.left ?? 0) - 50)).toBeLessThan(50);
  };
  await window.canvas.dblclick({ position: { x: 450, y: 275 } });
  await keyboard.type('写得更多一些，框就会长高');
  await keyboard.press('Escape');
  await expectTogether({ left: 400, top: 250 });

  await window.canvas.click({ position: { x: 700, y: 500 } });
  await window.drag([240, 190], [620, 400]);
  await keyboard.press('Control+G');
  await keyboard.press('Control+A');
  await keyboard.press('Control+Shift+ArrowDown');
  await expectTogether({ left: 400, bottom: 350 });

  await keyboard.press('Control+Shift+G');
  await keyboard.press('Control+A');
  await page.getByRole('button', { name: '水平等距分布' }).click();
  await expectTogether({ left: 500, bottom: 350 });
});

it.each(['rectangle', 'ellipse'])('keeps the arrows of a mind map a fan while its %s grows', async (type) => {
  const { keyboard } = program.page;
  const box = { type: 'rectangle', x: 600, width: 100, height: 60 };
  const heights = [130, 300, 470];
  const elements = [
    { ...box, id: 'centre', type, x: 300, y: 270 },
    ...heights.map((middle, index) => ({ ...box, id: `${index}`, y: middle - 30 })),
  ];
  const id = await window.create(`导图 ${type}`, { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open(`导图 ${type}`);
  for (const height of heights) {
    await keyboard.press('a');
    await window.drag([406, 300], [594, height]);
    await keyboard.press('Escape');
  }
  await window.canvas.dblclick({ position: { x: 350, y: 300 } });
  for (const _line of heights) await keyboard.type('多写一些\n两行\n');
  await keyboard.press('Escape');

  await window.save();
  const scene = await readElements(id);
  expect(scene.find((one) => one.id === 'centre')?.height).toBeGreaterThan(150);
  const starts = scene.filter((one) => one.type === 'arrow').map(({ y }) => Math.round(Number(y)));
  expect(starts).toHaveLength(3);
  expect(starts).toEqual(starts.toSorted((a, b) => a - b));
  for (const start of starts) expect(Math.abs(start - 300)).toBeLessThan(type === 'rectangle' ? 1 : 15);
});

it('keeps an arrow at a box that shrinks with its words and is dragged then', async () => {
  const { keyboard } = program.page;
  const box = { type: 'rectangle', y: 200, width: 150, height: 70, roundness: { type: 3 } };
  const elements = [
    { ...box, id: 'left', x: 250 },
    { ...box, id: 'right', x: 600 },
  ];
  const id = await window.create('缩短', { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open('缩短');
  await keyboard.press('a');
  await window.drag([406, 235], [594, 235]);
  await keyboard.press('Escape');
  for (const words of ['到\n二\n三\n四\n五', '少']) {
    await window.canvas.dblclick({ position: { x: 675, y: 215 } });
    await keyboard.press('Control+A');
    await keyboard.type(words);
    await keyboard.press('Escape');
  }
  await window.canvas.click({ position: { x: 500, y: 500 } });
  await window.drag([600, 215], [650, 415]);

  await window.save();
  const scene = await readElements(id);
  const { y, height } = { y: 0, height: 0, ...scene.find((one) => one.id === 'right') };
  const arrow = { y: 0, height: 0, ...scene.find((one) => one.type === 'arrow') };
  expect(y).toBeGreaterThan(350);
  expect(arrow.y + arrow.height).toBeGreaterThan(y - 10);
  expect(arrow.y + arrow.height).toBeLessThan(y + height + 10);
});

it('ties arrows again to shapes that were erased in one stroke and come back by undo after a look at another board', async () => {
  const { keyboard } = program.page;
  const box = (id: string, x: number) => ({
    id,
    type: 'rectangle',
    ...{ x, y: 200, width: 80, height: 80, boundElements: [{ id: 'arrow', type: 'arrow' }] },
  });
  const tie = (elementId: string) => ({ elementId, focus: 0, gap: 5 });
  const arrow = { id: 'arrow', type: 'arrow', x: 485, y: 240, width: 110, height: 0 };
  const points = [
    [0, 0],
    [110, 0],
  ];
  const ties = { startBinding: tie('a'), endBinding: tie('b') };
  const elements = [box('a', 400), box('b', 600), { ...arrow, points, ...ties }];
  const id = await window.create('橡皮擦', { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open('橡皮擦');
  await keyboard.press('e');
  await window.drag([390, 210], [690, 210], 30);
  await window.save();
  expect(await readElements(id)).toHaveLength(1);
  await window.open('空画布');
  await window.open('橡皮擦');
  await program.page.getByTestId('button-undo').click();
  await window.save();
  expect(await readElements(id)).toMatchObject([{ id: 'a' }, { id: 'b' }, ties]);
});

it('shows a text to its end after another font was tried and undone', async () => {
  const { page } = program;
  const id = await window.create('字体');
  const readText = async () => {
    await window.save();
    const [element] = await readElements(id);
    return { font: element?.fontFamily, width: Math.round(Number(element?.width)) };
  };
  await window.open('字体');
  await page.keyboard.press('t');
  await window.canvas.click({ position: { x: 300, y: 300 } });
  await page.keyboard.type('WWWWWWWWWW MMMMMMMMMM END');
  await page.keyboard.press('Escape');
  const written = await readText();

  // It has yet to load.
  await page.getByTestId('font-family-code').click();
  await expect.poll(async () => (await readText()).width).not.toBe(written.width);
  const tried = await readText();
  await page.keyboard.press('ArrowRight');
  await window.save();
  await page.keyboard.press('Control+Z');
  expect(await readText()).toEqual(tried);
  await page.keyboard.press('Control+Z');
  await expect.poll(readText).toEqual(written);
  await page.keyboard.press('Control+Shift+Z');
  await expect.poll(readText).toEqual(tried);
});

it('goes on with undo where it was after a look at another board, also for a picture that was erased before others drew there', async () => {
  const { keyboard } = program.page;
  const id = await window.create('回来');
  await window.open('回来');
  await drop('a.svg', 'image/svg+xml', '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60"/>');
  const types = async () => (await readElements(id)).map(({ type }) => type);
  await expect.poll(() => window.save().then(types)).toEqual(['image']);
  await window.drawRectangle([500, 400], [600, 500]);
  await keyboard.press('Control+A');
  await keyboard.press('Delete');
  await expect.poll(() => window.save().then(types)).toEqual([]);
  await window.write(id, OLD_SCENE);
  await window.save();
  await window.readContent(id); // The core answers in order, so the editor has read it too.
  await window.open('空画布');

  await window.open('回来');
  await program.page.getByTestId('button-undo').click();
  await window.save();
  expect((await types()).sort()).toEqual(['image', 'rectangle', 'text']);
  const { elements, fileMap } = await window.readScene(id);
  const picture = elements.find(({ type }) => type === 'image');
  expect(fileMap[String(picture?.fileId)]).toMatchObject({ fileName: expect.any(String) });
});

/** The pictures of boards, or of notes, until `letRead` is called. It answers how many were asked for. */
async function holdReading(channel = 'whiteboard:load-images'): Promise<void> {
  await program.page.evaluate((name) => {
    const { send } = WebSocket.prototype;
    const held: (() => void)[] = [];
    WebSocket.prototype.send = function (data) {
      if (data instanceof Uint8Array && new TextDecoder().decode(data).includes(name))
        held.push(() => send.call(this, data));
      else send.call(this, data);
    };
    Object.assign(globalThis, {
      letRead: () => {
        WebSocket.prototype.send = send;
        for (const go of held) go();
        return held.length;
      },
    });
  }, channel);
}

it('takes the words of a page at once, and each picture as it comes, also to a board that was left', async () => {
  const { page } = program;
  const asked: unknown[] = [];
  const port = await findFreePort();
  const server = createServer((request, response) => response.end(String(asked.push(request.url))));
  server.listen(port, '127.0.0.1');
  onTestFinished(() => void server.close());
  const id = await window.create('网页');
  await window.open('网页');
  await holdReading('image:get-base64');
  await page.evaluate(`(async () => {
    const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60"/>';
    const stored = await appBridge.images.saveFromBuffer(new TextEncoder().encode(svg), 'a.svg');
    const addresses = [stored.data, 'data:image/svg+xml,' + encodeURIComponent(svg), 'http://127.0.0.1:${port}/a'];
    const clipboardData = new DataTransfer();
    const pictures = addresses.map((address) => '<img src="' + address + '">').join('');
    clipboardData.setData('text/html', '<p>前</p>' + pictures + '<p>后</p>');
    document.activeElement.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
    document.activeElement.blur(); // As who goes on at once.
  })()`);

  const words = [{ text: '前' }, { text: '后' }];
  const picture = { type: 'image', fileId: expect.any(String) };
  await expect.poll(() => readElements(id)).toMatchObject([...words, picture]);
  await window.open('空画布');
  expect(await page.evaluate('letRead()')).toBe(1);
  await expect.poll(() => readElements(id)).toMatchObject([...words, picture, picture]);
  expect(Object.keys((await window.readScene(id)).fileMap)).toHaveLength(1); // They are the same.
  expect(asked).toEqual([]);
});

it('takes back words and pictures of a paste in one step, also before a picture has come, and gives back both, with no text over another', async () => {
  const { page } = program;
  const { keyboard } = page;
  const long = '长'.repeat(400);
  const id = await window.create('后悔');
  await window.open('后悔');
  await holdReading('image:get-base64');
  await page.evaluate(`(async () => {
    const svg = new TextEncoder().encode('<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60"/>');
    const { data } = await appBridge.images.saveFromBuffer(svg, 'a.svg');
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<p>字</p><p>${long}</p><img src="' + data + '">');
    document.activeElement.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  })()`);
  const expectElements = (...elements: readonly object[]) =>
    expect.poll(() => window.save().then(() => readElements(id))).toMatchObject(elements);
  const picture = { type: 'image', fileId: expect.any(String) };
  const words = [{ text: '字' }, { originalText: long }];
  await expectElements(...words);
  await keyboard.press('Control+Z');
  expect(await page.evaluate('letRead()')).toBe(1);
  await window.readContent(id); // The core answers in order, so the picture has come.
  await expectElements();
  await keyboard.press('Control+Y');
  await expectElements(...words, picture);
  const places = (await readElements(id)).map(({ y, height }) => [Number(y), Number(y) + Number(height)]);
  expect(places.flat()).toEqual(places.flat().toSorted((a, b) => a - b));
  await keyboard.press('Control+Z');
  await expectElements();
});

it('takes the words of cells, not the picture beside them, also from who wants no chart of their numbers', async () => {
  const { page } = program;
  const id = await window.create('单元格');
  await window.open('单元格');
  await page.evaluate(`{
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<table><tr><td>梨</td><td>3</td></tr><tr><td>桃</td><td>5</td></tr></table>');
    clipboardData.setData('text/plain', '梨\\t3\\n桃\\t5\\n');
    clipboardData.items.add(new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'a.svg', { type: 'image/svg+xml' }));
    document.activeElement.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  }`);
  await page.getByRole('dialog').getByText('粘贴图表').waitFor();
  await page.keyboard.press('Escape');
  const rows = [{ text: '梨 | 3' }, { text: '桃 | 5' }];
  await expect.poll(() => window.save().then(() => readElements(id))).toMatchObject(rows);
  await page.keyboard.press('Control+Z');
  await expect.poll(() => window.save().then(() => readElements(id))).toEqual([]);
});

it('brings back a picture that was cut before it had been read: on another board, and by undo after a look there', async () => {
  const { page } = program;
  const id = await window.create('没读完');
  const other = await window.create('粘贴');
  await window.open('没读完');
  await drop('a.svg', 'image/svg+xml', '<svg xmlns="http://www.w3.org/2000/svg" width="70" height="60"/>');
  const types = async (board = id) => (await readElements(board)).map(({ type }) => type);
  await expect.poll(() => window.save().then(() => types())).toEqual(['image']);
  const { fileMap } = await window.readScene(id);
  expect(Object.values(fileMap)).toMatchObject([{ fileName: expect.any(String) }]);
  await window.open('空画布');
  await holdReading();
  await window.open('没读完');
  await page.keyboard.press('Control+A');
  await page.keyboard.press('Control+X');
  await window.open('粘贴');
  await window.canvas.hover({ position: { x: 500, y: 300 } });
  await page.keyboard.press('Control+V');
  await expect.poll(() => window.save().then(() => types(other))).toEqual(['image']);
  expect((await window.readScene(other)).fileMap).toEqual(fileMap);
  await expect.poll(() => types()).toEqual([]);
  expect(await page.evaluate('letRead()')).toBeGreaterThan(0);

  await window.open('没读完');
  await page.getByTestId('button-undo').click();
  await expect.poll(() => window.save().then(() => types())).toEqual(['image']);
  expect((await window.readScene(id)).fileMap).toEqual(fileMap);
});

it('hears keys from the start, and copies shapes whole to another board but as their words to elsewhere', async () => {
  const { page } = program;
  const { keyboard } = page;
  const ids = [await window.create('红框'), await window.create('副本')];
  const expectElements = (id: number | undefined, elements: readonly object[]) =>
    expect.poll(() => window.save().then(() => readElements(id ?? 0))).toMatchObject(elements);
  await window.open('红框');
  await keyboard.press('r');
  await window.drag([400, 300], [600, 400]);
  await page.getByTitle('#e03131', { exact: true }).click();
  const red = { type: 'rectangle', strokeColor: '#e03131' };
  await expectElements(ids[0], [red]);
  await keyboard.press('Delete'); // and with the shape the control that was pressed
  await expectElements(ids[0], []);
  await keyboard.press('Control+Z');
  await expectElements(ids[0], [red]);

  await window.canvas.dblclick({ position: { x: 500, y: 350 } });
  await keyboard.type('words');
  await keyboard.press('Escape');
  await keyboard.press('Control+A');
  await keyboard.press('Control+C');
  await expect.poll(() => page.evaluate('navigator.clipboard.readText()')).toBe('words');
  await window.open('副本');
  await window.canvas.hover({ position: { x: 500, y: 300 } });
  await keyboard.press('Control+V');
  await expectElements(ids[1], [red, { text: 'words' }]);
});

it('closes its help and its library on Escape, and hears the next key itself', async () => {
  const { page } = program;
  await window.open('空画布');
  for (const [button, panel] of [
    ['.help-icon', '.HelpDialog'],
    ['.sidebar-trigger', '.sidebar'],
  ] as const) {
    await page.locator(button).click();
    await page.locator(panel).waitFor();
    // The help has the focus a moment after it is there.
    await page.locator('.excalidraw-container:focus, .Modal :focus').waitFor();
    await page.keyboard.press('Escape');
    await page.locator(panel).waitFor({ state: 'detached' });
    await page.locator('.excalidraw-container:focus').waitFor();
  }
});

it('writes in a text after a double click where the panel of its properties appears', async () => {
  const wide = { id: 'wide', type: 'text', x: 100, y: 200, width: 800, height: 25, text: '宽', fontSize: 20 };
  const id = await window.create('宽字', { elements: [wide] });
  await window.open('宽字');
  await window.canvas.dblclick({ position: { x: 110, y: 212 } });
  await program.page.keyboard.press('End');
  await program.page.keyboard.type('!');
  await program.page.keyboard.press('Escape');
  await window.save();
  expect(await readElements(id)).toMatchObject([{ text: '宽!' }]);
});

it('writes in the words of a drawn card after one double click, and undoes that with the card whole', async () => {
  const card = { x: 400, y: 200, width: 200, height: 80, groupIds: ['outer', 'inner'] };
  const words = { ...card, type: 'text', text: '打包', fontSize: 20, width: 60, height: 25 };
  const elements = [
    { ...card, id: 'box', type: 'rectangle' },
    { ...words, id: 'words' },
  ];
  const id = await window.create('卡片', { elements, appState: { scrollX: 0, scrollY: 0 } });
  await window.open('卡片');
  const { keyboard } = program.page;
  await window.canvas.dblclick({ position: { x: 430, y: 212 } });
  await keyboard.press('Control+A');
  await keyboard.type('rest');
  await keyboard.press('Escape');
  await expect
    .poll(() => window.save().then(() => readElements(id)))
    .toMatchObject([{ id: 'box' }, { text: 'rest' }]);
  await keyboard.press('Control+Z');
  await window.drag([430, 212], [480, 212]);
  await expect
    .poll(() => window.save().then(() => readElements(id)))
    .toMatchObject([{ x: 450 }, { text: '打包', x: 450 }]);
});

it('ends a bent line by a double click, hears the next key as a tool, and redoes by Ctrl+Y', async () => {
  const { keyboard } = program.page;
  const id = await window.create('折线');
  await window.open('折线');
  await keyboard.press('a');
  await window.canvas.click({ position: { x: 400, y: 200 } });
  await window.canvas.click({ position: { x: 500, y: 300 } });
  await window.canvas.dblclick({ position: { x: 600, y: 200 } });
  await keyboard.press('r');
  await window.drag([400, 400], [500, 450]);
  const expectTypes = (...types: string[]) =>
    expect
      .poll(() => window.save().then(() => readElements(id)))
      .toEqual(types.map((type) => expect.objectContaining({ type })));
  await expectTypes('arrow', 'rectangle');
  await keyboard.press('Control+Z');
  await expectTypes('arrow');
  await keyboard.press('Control+Y');
  await expectTypes('arrow', 'rectangle');
});

it('writes on in an open text once its colour was chosen in the palette, which then goes by Escape alone', async () => {
  const { page } = program;
  const { keyboard } = page;
  const id = await window.create('字色');
  await window.open('字色');
  await window.canvas.dblclick({ position: { x: 500, y: 300 } });
  await keyboard.type('one');
  const palette = page.locator('.color-picker-content');
  for (const key of ['Escape', undefined]) {
    await page.getByTitle('显示描边颜色选择器').click();
    await palette.getByTestId('color-blue').click();
    if (key) await keyboard.press(key);
    if (key) await palette.waitFor({ state: 'detached' });
    await keyboard.type(' two');
  }
  await palette.waitFor({ state: 'detached' });
  await keyboard.press('Escape');
  const text = { text: 'one two two', strokeColor: '#1971c2' };
  await expect.poll(() => window.save().then(() => readElements(id))).toMatchObject([text]);
});

it('keeps words that are written on the card of a note, whose own words follow the note', async () => {
  const { keyboard } = program.page;
  const reference = await program.page.evaluate<number>(
    `appBridge.notes.create({ title: '卡片', content: '长'.repeat(99) }).then(({ data }) => data.id)`,
  );
  const box = { x: 300, y: 150, width: 320, height: 230 };
  const customData = { kind: 'note-reference', reference: String(reference) };
  const elements = [
    { ...box, id: 'card', type: 'rectangle', boundElements: [{ id: 'label', type: 'text' }], customData },
    { ...box, id: 'label', type: 'text', containerId: 'card', text: '卡片', fontSize: 16, lineHeight: 1.25 },
  ];
  const id = await window.create('写在卡片上', { elements, appState: { scrollX: 0, scrollY: 0 } });
  const expectTexts = (...texts: readonly RegExp[]) =>
    expect
      .poll(() => window.save().then(() => readElements(id)))
      .toMatchObject([{}, ...texts.map((text) => ({ originalText: expect.stringMatching(text) }))]);
  await window.open('写在卡片上');
  await expectTexts(/长/);
  await keyboard.press('t');
  await window.canvas.click({ position: { x: 400, y: 240 } });
  await keyboard.type('one');
  await keyboard.press('Escape');
  await window.canvas.click({ position: { x: 400, y: 240 } });
  await keyboard.press('Enter');
  await keyboard.type('two');
  await keyboard.press('Escape');
  await window.write(reference, '新');
  await expectTexts(/新/, /^one$/, /^two$/);
  await keyboard.press('Control+Z');
  await expectTexts(/新/, /^one$/);
});

it('ends a text that is left sooner than the component listens for that', async () => {
  const { page } = program;
  const id = await window.create('匆忙');
  await window.open('匆忙');
  // In one go, since a slow computer does the same with what a hasty user presses.
  await page.evaluate(`{
    const canvas = document.querySelector('canvas.interactive');
    canvas.dispatchEvent(new MouseEvent('dblclick', { bubbles: true, clientX: 600, clientY: 400 }));
    document.execCommand('insertText', false, 'drawn');
    document.querySelector('input[value="匆忙"]').focus();
  }`);
  await page.locator('.excalidraw-wysiwyg').waitFor({ state: 'detached' });
  expect(await page.locator(':focus').inputValue()).toBe('匆忙');
  await window.save();
  expect(await readElements(id)).toMatchObject([{ text: 'drawn' }]);
});

it('waits for large pictures that are still being read when the window is about to close, and stores all of them whole', async () => {
  const id = await window.create('大图');
  await window.open('大图');
  const dataTransfer = await program.page.evaluateHandle(`(async () => {
    const canvas = new OffscreenCanvas(6000, 4000);
    const context = canvas.getContext('2d');
    for (let x = 0; x < 6000; x += 20) {
      context.fillStyle = 'hsl(' + x + ' 90% 50%)';
      context.fillRect(x, 0, 20, 4000);
    }
    const files = new DataTransfer();
    files.items.add(new File([await canvas.convertToBlob()], 'a.png', { type: 'image/png' }));
    const jpeg = { type: 'image/jpeg' };
    files.items.add(new File([await canvas.convertToBlob(jpeg)], 'b.jpg', jpeg));
    return files;
  })()`);
  await window.canvas.dispatchEvent('drop', { dataTransfer });
  await window.save();
  const { elements, fileMap } = await window.readScene(id);
  expect(elements).toMatchObject([{ type: 'image' }, { type: 'image' }]);
  const widths =
    await program.page.evaluate(`Promise.all(${JSON.stringify(Object.values(fileMap))}.map(async (file) => {
    const image = new Image();
    image.src = (await appBridge.whiteboard.loadImage(file.fileName)).data;
    await image.decode();
    return image.naturalWidth;
  }))`);
  expect(widths).toEqual([6000, 6000]);
});

it('shows stored photos without reading them in the window, and a cropped one with the right part and as sharp as it is', async () => {
  const { page } = program;
  // Four fields of 2000 × 1500 pixels, and in the first one fine stripes. The noise makes the file as large as that of a photo.
  const { data: fileMap } = await page.evaluate<{ data: object }>(`(async () => {
    const canvas = new OffscreenCanvas(4000, 3000);
    const context = canvas.getContext('2d');
    for (const [at, colour] of ['red', 'lime', 'blue', 'yellow'].entries()) {
      context.fillStyle = colour;
      context.fillRect((at % 2) * 2000, at < 2 ? 0 : 1500, 2000, 1500);
    }
    for (let x = 0; x < 100; x += 1) {
      context.fillStyle = x % 4 < 2 ? 'white' : 'black';
      context.fillRect(x, 1000, 1, 100);
    }
    const noise = context.getImageData(2500, 200, 1000, 1000);
    for (let at = 0; at < noise.data.length; at += 1) if (at % 4 < 3) noise.data[at] = Math.random() * 255;
    context.putImageData(noise, 2500, 200);
    const reader = new FileReader();
    reader.readAsDataURL(await canvas.convertToBlob({ type: 'image/jpeg' }));
    await new Promise((resolve) => { reader.onload = resolve; });
    const photo = { id: 'photo', mimeType: 'image/jpeg', dataURL: reader.result, created: 1 };
    return appBridge.whiteboard.saveImages({ photo });
  })()`);
  const photo = { type: 'image', fileId: 'photo', y: 200, width: 200, height: 150 };
  const crop = { x: 2000, y: 1500, width: 2000, height: 1500, naturalWidth: 4000, naturalHeight: 3000 };
  const stripes = { ...crop, x: 0, y: 1000, width: 100, height: 75 };
  const elements = [
    { ...photo, id: 'whole', x: 200 },
    { ...photo, id: 'cropped', x: 420, crop },
    { ...photo, id: 'sharp', x: 640, width: 100, height: 75, crop: stripes },
  ];
  await window.create('照片', { elements, fileMap, appState: { scrollX: 0, scrollY: 0 } });

  await page.evaluate(`{
    const { set } = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src');
    window.readHere = 0;
    Object.defineProperty(HTMLImageElement.prototype, 'src', {
      configurable: true,
      set(address) {
        if (address.startsWith('data:image/jpeg')) window.readHere += 1;
        set.call(this, address);
      },
    });
  }`);
  await window.open('照片');
  const readColours = (places: readonly (readonly [x: number, y: number])[]) =>
    page.evaluate<string[]>(`{
      const context = document.querySelector('[data-whiteboard-editor] canvas.static').getContext('2d');
      ${JSON.stringify(places)}.map(([x, y]) =>
        [...context.getImageData(x, y, 1, 1).data].slice(0, 3).map((part) => Math.round(part / 255)).join(''));
    }`);
  const corners = [210, 390].flatMap((x) => [210, 340].map((y) => [x, y] as const));
  await expect.poll(() => readColours(corners)).toEqual(['100', '001', '010', '110']);
  expect(await readColours([[430, 210]])).toEqual(['110']);
  const inARow = [660, 661, 662, 663].map((x) => [x, 230] as const);
  expect((await readColours(inARow)).sort()).toEqual(['000', '000', '111', '111']);
  expect(await page.evaluate('readHere')).toBe(0);
});

it('takes shapes into its library only from the board itself, and keeps them', async () => {
  const { page } = program;
  const id = await window.create('素材');
  await window.open('素材');
  const shape = { type: 'rectangle', x: 0, y: 0, width: 99, height: 99 };
  const library = { type: 'excalidrawlib', version: 2, libraryItems: [{ id: 'a', elements: [shape] }] };
  const dataTransfer = await page.evaluateHandle(`{
    const shapes = new DataTransfer();
    shapes.setData('application/vnd.excalidrawlib+json', ${JSON.stringify(JSON.stringify(library))});
    shapes;
  }`);
  await window.canvas.dispatchEvent('drop', { dataTransfer });
  await page.getByText('只能把图片拖入画布').waitFor();

  await window.drawRectangle([300, 200], [400, 300]);
  await page.getByTitle('素材库', { exact: true }).click();
  const menu = page.locator('.library-menu-dropdown-container button').first();
  await page.locator('.library-unit__adder').waitFor();
  expect(await menu.isVisible()).toBe(false);
  await page.locator('.library-unit__adder').click({ force: true }); // it never stands still
  await menu.click();
  await page.getByTestId('lib-dropdown--export').waitFor();
  expect(await page.getByTestId('lib-dropdown--load').isVisible()).toBe(false);

  await page
    .locator('.library-unit')
    .first()
    .dragTo(window.canvas, { targetPosition: { x: 300, y: 450 } });
  await expect.poll(() => window.save().then(() => readElements(id))).toHaveLength(2);

  await Promise.all([page.waitForEvent('load'), page.evaluate('setTimeout(() => location.reload())')]);
  await window.open('素材');
  await page.getByTitle('素材库', { exact: true }).click();
  await page.locator('.library-unit:has(svg)').waitFor();

  const makeRoom = refuse('INSERT ON settings');
  await window.drawRectangle([500, 300], [600, 400]); // which closes the library
  await page.getByTitle('素材库', { exact: true }).click();
  await page.locator('.library-unit__adder').click({ force: true });
  await page.getByText('尚未保存，稍后会再试：磁盘已满').waitFor();
  await window.open('空画布');
  makeRoom();
  const readLibrary = () =>
    page.evaluate(`appBridge.settings.get('whiteboardLibrary').then(({ data }) => data)`);
  await expect.poll(readLibrary).toHaveLength(2);
});

/** As a full disk does. Answers how to end it. */
function refuse(change: 'INSERT ON settings' | 'UPDATE ON notes'): () => void {
  const db = new Sqlite(path.join(program.userDataFolder, 'database', 'zezar.db'));
  const makeRoom = () => void db.exec('DROP TRIGGER IF EXISTS no_room');
  onTestFinished(() => {
    makeRoom();
    db.close();
  });
  db.exec(`CREATE TRIGGER no_room BEFORE ${change} BEGIN
    SELECT RAISE(ABORT, 'database or disk is full');
  END;`);
  return makeRoom;
}

it('lets the user write on while the disk is full, and saves all of it once there is room', async () => {
  const id = await window.create('满');
  await window.open('满');
  const makeRoom = refuse('UPDATE ON notes');
  await window.canvas.dblclick({ position: { x: 300, y: 300 } });
  const { keyboard } = program.page;
  await keyboard.type('before');
  await program.page.getByText('保存失败: 磁盘已满').waitFor();
  await keyboard.type(' and after');
  makeRoom();
  await expect.poll(() => readElements(id)).toMatchObject([{ text: 'before and after' }]);
  await keyboard.press('Escape');
});

it('lets the user end what is in hand when the board changes elsewhere during a pause, and keeps both', async () => {
  const { keyboard, mouse } = program.page;
  const theirs = OLD_SCENE.replace('"old"', '"theirs"');
  const expectSaved = (elements: readonly object[]) =>
    expect.poll(() => window.save().then(() => readElements(id))).toMatchObject(elements);
  const id = await window.create('停顿');
  await window.open('停顿');
  await program.page.getByRole('button', { name: '画笔' }).click();
  const { x = 0, y = 0 } = (await window.canvas.boundingBox()) ?? {};
  await mouse.move(x + 300, y + 200);
  await mouse.down();
  await mouse.move(x + 350, y + 200, { steps: 3 });
  await expectSaved([{ type: 'freedraw', width: 50 }]);
  await window.write(id, theirs);
  await window.readContent(id); // The core answers in order, so the editor has heard of it too.
  await mouse.move(x + 500, y + 200, { steps: 3 });
  await mouse.up();
  await expectSaved([{ id: 'theirs' }, { type: 'freedraw', width: 200 }]);
  const { versions } = await program.page.evaluate<NoteHistory>(
    `appBridge.notes.versions(${id}).then(({ data }) => data)`,
  );
  expect(versions).toHaveLength(1);

  await program.page.getByRole('button', { name: '选择', exact: true }).click();
  await window.canvas.dblclick({ position: { x: 300, y: 400 } });
  await keyboard.type('words');
  await expectSaved([{}, {}, { text: 'words' }]);
  await window.write(id, theirs);
  await window.readContent(id);
  await keyboard.press('Escape');
  await expectSaved([{ id: 'theirs' }, { text: 'words' }]);
});

it('tells of elements that are damaged', async () => {
  await window.create('坏画布', { elements: [{ id: 'a', type: 'freedraw', width: 9, height: 9 }] });
  await window.select('坏画布');
  await program.page.getByText('画布数据格式错误，无法加载').waitFor();
});

const pasteShapes = (shapes: object) =>
  program.page.evaluate(`{
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', ${JSON.stringify(JSON.stringify({ ...shapes, type: 'excalidraw/clipboard' }))});
    document.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
  }`);

it('keeps its own pictures, and reads those of other boards, whatever names are pasted or stand in a scene', async () => {
  const { page } = program;
  const colour = (x: number) =>
    page.evaluate<number[]>(
      `[...document.querySelector('[data-whiteboard-editor] canvas.static').getContext('2d').getImageData(${x}, 250, 1, 1).data]`,
    );
  const { data: stored } = await page.evaluate<{ data: object }>(`(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 9, height: 9 });
    canvas.getContext('2d').fillRect(0, 0, 9, 9);
    const own = { id: 'own', mimeType: 'image/png', dataURL: canvas.toDataURL(), created: 1 };
    return appBridge.whiteboard.saveImages({ own });
  })()`);
  const picture = { id: 'a', type: 'image', fileId: 'own', x: 200, y: 200, width: 100, height: 100 };
  const appState = { scrollX: 0, scrollY: 0 };
  await window.create('坏名字', { elements: [picture], fileMap: { own: null, b: { fileName: '\ud800' } } });
  const id = await window.create('自己的图', { elements: [picture], fileMap: stored, appState });
  await window.open('坏名字');
  await window.open('自己的图');
  await expect.poll(() => colour(250)).toEqual([0, 0, 0, 255]);

  const file = { mimeType: 'image/png', created: 1 };
  const own = { ...file, id: 'own', dataURL: 'app://images/whiteboard/gone.png' };
  const outside = { ...file, id: 'outside', dataURL: 'app://images/whiteboard/..%2Fa.png' };
  const elements = [picture, { ...picture, id: 'b', fileId: 'outside' }];
  await window.canvas.hover({ position: { x: 500, y: 400 } });
  await pasteShapes({ elements, files: { own, outside } });
  await expect.poll(() => window.save().then(() => readElements(id))).toHaveLength(3);
  expect((await window.readScene(id)).fileMap).toEqual(stored);
});

it('fetches nothing that a diagram or a scene names', async () => {
  const asked: unknown[] = [];
  const port = await findFreePort();
  const server = createServer((request, response) => response.end(String(asked.push(request.url))));
  server.listen(port, '127.0.0.1');
  onTestFinished(() => void server.close());
  const outside = `http://127.0.0.1:${port}`;

  const box = { x: 300, y: 200, width: 99, height: 99 };
  const generationData = { status: 'done', html: `<img src="${outside}/html">` };
  const scene = {
    elements: [
      { ...box, id: 'a', type: 'image', fileId: 'file' },
      { ...box, id: 'b', type: 'iframe', customData: { generationData } },
    ],
    files: { file: { id: 'file', mimeType: 'image/png', dataURL: `${outside}/file` } },
  };
  const id = await window.create('外来画布', scene);
  await window.open('外来画布');
  await window.drag([600, 400], [600, 400]);
  // What can't even be compared must not end the check of the others.
  const odd = { id: 'odd', dataURL: { toString: null, valueOf: null } };
  await pasteShapes({ ...scene, files: { odd, ...scene.files } });
  await expect.poll(() => window.save().then(() => readElements(id))).toHaveLength(4);
  for (const mermaid of [
    `flowchart LR\nA["<img src='${outside}/label'>"]`,
    `flowchart LR\nA@{ img: "${outside}/shape" }`,
    `%%{init: {"themeCSS": "* { background: url(${outside}/style) }"}}%%\npie\n"a": 1`,
  ]) {
    await program.page.evaluate(
      `__zezarCanvasCheck({ name: 'create_whiteboard', args: ${JSON.stringify({ mermaid })} })`,
    );
  }
  expect(asked).toEqual([]);
});
