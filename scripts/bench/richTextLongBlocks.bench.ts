/*
 * Measures a key typed into the middle of one long block, against the same lines in a simpler
 * form. Each entry of the table becomes a comparison of its own, and each side starts its own
 * program. Those programs gather in a shared list, which is emptied after each comparison. Plain
 * code serves both as a baseline for coloured code and as a subject against paragraphs.
 */
import { afterEach } from 'vitest';
import { type Program, startProgram } from '../../tests/support/program';
import { RICH_TEXT } from '../../tests/support/screens/editors';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const KEYS = 10;
const LINES = 540;

const line = (number: number) => `"name${number}": "会议记录", "count": ${number},`;
const lines = (begin = '', end = '') =>
  Array.from({ length: LINES }, (_, number) => `${begin}${line(number)}${end}\n`).join('');

/**
 * The second line break leaves an empty line after each line, which makes 540 paragraphs instead
 * of one.
 */
const PLAIN_TEXT = lines('', '\n');
const PLAIN_CODE = `\`\`\`\n${lines()}\`\`\``;

/** 20 KB each. */
const COMPARISONS = [
  ['coloured code', `\`\`\`json\n${lines()}\`\`\``, 'plain code', PLAIN_CODE, 3],
  ['plain code', PLAIN_CODE, 'paragraphs', PLAIN_TEXT],
  ['a list', lines('- '), 'paragraphs', PLAIN_TEXT],
  ['a table', `| a | b |\n| --- | --- |\n${lines('| ', ' | b |')}`, 'paragraphs', PLAIN_TEXT],
  ['a quote', lines('> ', '\n>'), 'paragraphs', PLAIN_TEXT],
  ['a callout', `> [!note]\n${lines('> ', '\n>')}`, 'paragraphs', PLAIN_TEXT],
  ['one paragraph', lines().replaceAll('\n', ' '), 'paragraphs', PLAIN_TEXT],
] as const;

/** Those of the comparison that runs. Left open, they would hold up the next. */
const programs: Program[] = [];

afterEach(async () => {
  // The splice empties the list as it hands the programs over, so the next comparison doesn't stop
  // them again.
  await Promise.all(programs.splice(0).map((program) => program.stop()));
});

// The limit is undefined except for coloured code, and then no aim is printed.
for (const [name, text, otherName, otherText, limit] of COMPARISONS) {
  compare(`A key typed into ${name} of 20 KB`, {
    unit: 'µs',
    rounds: 3,
    limit,
    prepare: async () => ({
      program: { name, measure: await startWith(text) },
      baseline: { name: otherName, measure: await startWith(otherText) },
    }),
  });
}

async function startWith(text: string): Promise<() => Promise<number>> {
  // The folder puts a line of its own before the text. The extra line break leaves an empty line
  // between them, so that the block doesn't run on from that paragraph.
  const program = await startProgram({ userDataFolder: await makeNoteFolder(1, `\n${text}`) });
  programs.push(program);
  const { page } = program;
  await page.getByRole('listitem').click();
  await page.locator(RICH_TEXT).waitFor();
  const measure = await watchMainThread(page);
  return async () => {
    // Half the document's size is a position near its middle, whatever the kind of block.
    await page.evaluate(`{
      const { editor } = document.querySelector('${RICH_TEXT}');
      editor.chain().setTextSelection(editor.state.doc.content.size >> 1).focus().run();
    }`);
    // The first key after the jump and what follows from it stay out of the figure: one key, then
    // a second of rest, then the ten that count.
    await page.keyboard.type('a');
    await page.waitForTimeout(1000);
    return (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 100 }))) / KEYS;
  };
}
