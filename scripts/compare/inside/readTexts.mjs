/*
 * Sends clipboards and Markdown texts through pasting, clipping, importing, display and editing,
 * and notes each answer. For a clipboard with HTML, readWays gathers the Markdown of four ways,
 * and show renders them to HTML, so that they are compared by what they look like and not by how
 * the Markdown is spelled. Texts are displayed, cut to a preview and kept through a small edit.
 */
import { act } from '@testing-library/react';
import { it } from 'vitest';
import { readPage } from '../../../core/services/clipper/page/readPage';
import { convertDocument } from '../../../core/services/documents/DocumentConverter';
import { startFakeCore } from '../../../src/api/fakeCore';
import { createMarkdownRenderer } from '../../../src/markdown/createMarkdownRenderer';
import { prepareMarkdownForEditor } from '../../../src/markdown/normalise/prepareMarkdownForEditor';
import { pasteToMarkdown } from '../../../src/markdown/paste/pasteToMarkdown';
import { sanitizeHtml } from '../../../src/markdown/sanitizeHtml';
import { renderEditor } from '../../../src/richtext/editor/renderEditor';
import { stripMarkdownToPreviewText } from '../../../src/utils/previews/previewText';
import { clipboards } from './clipboards.mjs';
import { Results, writePart } from './Results.mjs';
import { texts } from './texts.mjs';

/** Blank lines and blanks at the end of a line are not seen. */
const UNSEEN = /<p>\u200b<\/p>\n?|(?:&nbsp;)+(?=<br>|<\/p>)|\n(?=<\/t[hd]>)/g;

const renderer = createMarkdownRenderer({ html: true });
const show = (text) =>
  sanitizeHtml(renderer.render(prepareMarkdownForEditor(text)))
    .replaceAll('><', '>\n<')
    .trim();

it('reads clipboards', async () => {
  // Names a saved image by its byte count, so the same picture gets the same path in each run:
  // 2048 bytes become images/2048.png.
  startFakeCore({
    'image:save-from-buffer': (bytes) => ({ success: true, data: `images/${bytes.length}.png` }),
  });
  const results = new Results();
  const seen = {};
  for (const [name, flavours] of Object.entries(clipboards)) {
    const ways = await readWays(name, flavours, results);
    seen[name] = Object.fromEntries(
      Object.entries(ways).map(([way, text = '']) => [way, show(text).replaceAll(UNSEEN, '').trim()]),
    );
    // readWays answers {} for plain text and for code editors, which leaves no ways to set side by
    // side.
    if (Object.keys(ways).length === 0) delete seen[name];
  }
  for (const text of texts) {
    const name = text.replaceAll('\n', ' ⏎ ').slice(0, 60);
    await results.note(`shown · ${name}`, () => show(text));
    await results.note(`in lists · ${name}`, () => stripMarkdownToPreviewText(text));
    // One character goes in at the start; any other difference from the text is what the trip
    // through the editor changed.
    await results.note(`kept beside an edit · ${name}`, () =>
      edit(text, (editor) => editor.commands.insertContentAt(0, '新')),
    );
  }
  results.write('texts');
  writePart('ways', seen);
});

/** Answers the Markdown of each way into a note, for clipboards that hold a part of a page. */
async function readWays(name, flavours, results) {
  const { 'text/html': html, 'text/plain': plain = '' } = flavours;
  const clipboardData = {
    types: Object.keys(flavours),
    // As in a browser, a type that the clipboard lacks gives an empty string.
    getData: (type) => flavours[type] ?? '',
    items: [],
    files: [],
  };
  const pasted = await results.note(`pasted into rich text · ${name}`, () =>
    edit('', ({ view }) => {
      // A plain Event is used because clipboardData on a real ClipboardEvent has only a getter and
      // can't be assigned.
      const event = new Event('paste', { bubbles: true, cancelable: true });
      view.dom.dispatchEvent(Object.assign(event, { clipboardData }));
    }),
  );
  // May be null or undefined; the plain text then stands in for it below.
  const source = await results.note(`pasted into source · ${name}`, () => pasteToMarkdown(clipboardData));
  if (!html || flavours['vscode-editor-data']) return {};
  const page = { job: 'fragment', html, url: 'https://example.org/a' };
  const file = { name: 'a.html', buffer: Buffer.from(`<!DOCTYPE html><meta charset="utf-8">${html}`) };
  return {
    'rich text': pasted,
    source: source ?? plain,
    'a clipped selection': await results.note(
      `clipped selection · ${name}`,
      async () => (await readPage(page))?.markdown,
    ),
    'an imported page': await results.note(
      `imported page · ${name}`,
      async () => (await convertDocument(file)).markdown,
    ),
  };
}

/** What the rich-text editor stores after something was done in it. */
async function edit(content, change) {
  const { editor, handle, unmount } = renderEditor(content);
  act(() => change(editor));
  // Gives delayed updates 60 ms to land, inside act, before the Markdown is read; unmounting waits
  // until after that.
  await act(() => new Promise((done) => setTimeout(done, 60)));
  const stored = handle.getMarkdown();
  unmount();
  return stored;
}
