/*
 * Uses the whiteboard as a user would, then as the assistant and through the Mermaid dialog, and
 * compares the scenes stored in the notes. One program, one window and two boards serve all tests,
 * and their order matters: the first leaves the old board open, and the later ones add to it.
 * Console errors are gathered throughout, and the last test expects none.
 */
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Program, startProgram } from '../support/program';
import { WhiteboardWindow } from '../support/whiteboard';

const patience = { timeout: 20_000 };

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
  // Listens before any board is made, so an error from an earlier test also fails the last one.
  program.page.on('console', (message) => message.type() === 'error' && complaints.push(message.text()));
  boards.empty = await window.create('空画布');
  boards.old = await window.create('旧画布', OLD_SCENE);
});

afterAll(() => program.stop());

const readElements = async (id: number) => (await window.readScene(id)).elements;

it('saves what is drawn and moved into its own note, and leaves a board alone that was only opened', async () => {
  // Saves first, because x is read from the stored note and not from the screen.
  const savedX = async () => {
    await window.save();
    return Number((await readElements(boards.empty))[0]?.x);
  };
  await window.open('空画布');
  await window.drawRectangle([400, 200], [500, 300]);
  const drawn = await savedX();
  await window.drag([450, 250], [480, 250]);
  // The drag runs from 450 to 480, so the stored x must grow by 30.
  expect(await savedX()).toBe(drawn + 30);

  await program.page.keyboard.press('ArrowRight');
  // The other board is opened without a save after the arrow key. That step of 1 must still reach
  // the first board's note: 30 + 1 = 31.
  await window.open('旧画布');
  expect(await savedX()).toBe(drawn + 31);
  // Compared character for character, so whatever the component completed on loading must not have
  // been written back.
  expect(await window.readContent(boards.old)).toBe(OLD_SCENE);

  const previews = path.join(program.userDataFolder, 'images', 'whiteboard-preview');
  // Just one picture is expected: the board that was only opened gets no preview.
  await expect
    .poll(() => existsSync(previews) && readdirSync(previews), patience)
    .toEqual([expect.stringMatching(/png$/)]);
});

it('adds what the assistant draws to what was written elsewhere', async () => {
  // Sends the page the event of an assistant's drawing and waits for its answer. Since reject is
  // resolve too, a refusal comes back as its message and shows up in the comparison.
  const askAssistant = () =>
    program.page.evaluate(`new Promise((resolve) => {
      const spec = { canvas: { type: 'text', props: { text: 'drawn' } } };
      const task = { throwIfCancelled() {}, beginCommit() {} };
      const detail = { noteId: '${boards.old}', spec, task, action: 'append', handled: false, resolve, reject: resolve };
      dispatchEvent(new CustomEvent('zezar:whiteboard-ai-generate', { detail }));
    }).then((end) => end.message ?? end.action)`);
  // Changes the stored board behind the open editor. If the editor then wrote its own older scene,
  // the element "theirs" would be missing below.
  await window.write(boards.old, OLD_SCENE.replace('"old"', '"theirs"'));
  await window.save();
  await window.readContent(boards.old); // The core answers in order, so the editor has read it too.
  expect(await askAssistant()).toBe('append');
  expect(await readElements(boards.old)).toMatchObject([{ id: 'theirs' }, { text: 'drawn' }]);
});

it('makes elements of a flowchart with a subgraph, and a picture of a pie chart', async () => {
  const dialog = program.page.getByRole('dialog');
  // Waits until the dialog is gone, then picks the elements whose customData mentions the kind at
  // any depth.
  const readAdded = async (kind: string) => {
    await dialog.waitFor({ state: 'detached' });
    return (await readElements(boards.old)).filter(({ customData }) =>
      JSON.stringify(customData)?.includes(kind),
    );
  };
  // Here "end" is both the id of a node and the word that closes the subgraph, and the <br> has to
  // become a line break in the text.
  await window.insert('Mermaid 图表', 'flowchart LR\nsubgraph 前端\nA[9:00<br>开始] --> end[结束]\nend');
  const texts = (await readAdded('mermaid-native')).flatMap(({ originalText }) => originalText ?? []);
  expect(texts.sort()).toEqual(['9:00\n开始', '前端', '结束']);

  // A pie chart arrives as an image element, whose fileId leads to an SVG in the fileMap of the
  // scene.
  await window.insert('Mermaid 图表', 'pie\n"猫": 5');
  const [picture] = await readAdded('mermaid-image');
  const { fileMap } = await window.readScene(boards.old);
  expect(fileMap[String(picture?.fileId)]).toMatchObject({ fileName: expect.stringMatching(/\.svg$/) });
  expect(complaints).toEqual([]);
});
