/*
 * Runs texts that no editor of notes has written through loading and writing. The same four checks
 * are made for the examples of the CommonMark specification and for READMEs of installed packages:
 * unedited text, an edit above the text, the written form, and a second rewriting. Each check
 * gathers the names of all texts that fail, so one run shows every one of them.
 */
import { tests } from 'commonmark-spec';
import { describe, expect, it } from 'vitest';
import lowlight from '../../../node_modules/lowlight/readme.md?raw';
import markdownIt from '../../../node_modules/markdown-it/README.md?raw';
import temml from '../../../node_modules/temml/README.md?raw';
import ws from '../../../node_modules/ws/README.md?raw';
import { LoadedMarkdown } from './LoadedMarkdown';
import { rewrite, schema, shown, typeAtTop } from './testRoundTrip';

/**
 * The specification prints tabs as arrows.
 */
const EXAMPLES = tests.map(({ number, markdown }) => ({
  name: number,
  text: markdown.replaceAll('→', '\t'),
}));
/**
 * One README comes a second time with Windows line ends, to test that these survive as well.
 */
const READMES = Object.entries({ lowlight, markdownIt, temml, ws, crlf: ws.replaceAll('\n', '\r\n') }).map(
  ([name, text]) => ({ name, text }),
);

/** Links and pictures whose targets lead nowhere in a note. The preview shows their source, which is spelled anew. */
const SHOWN_AS_SOURCE = [194, 486, 495, 520, 564, 573, 574, 575, 576, 585, 589];

describe.each([
  { title: 'the examples of CommonMark', texts: EXAMPLES, shownOtherwise: SHOWN_AS_SOURCE },
  { title: 'READMEs', texts: READMES, shownOtherwise: [] },
])('$title', ({ texts, shownOtherwise }) => {
  const findFailing = (holds: (text: string) => boolean) =>
    texts.filter(({ text }) => !holds(text)).map(({ name }) => name);

  it('are not written while nobody edits them', () => {
    // Going through JSON makes new nodes, so the loaded blocks can't be recognised by identity and
    // must be found by their content.
    const staysAsLoaded = (text: string) => {
      const loaded = new LoadedMarkdown(schema, text);
      return loaded.write(schema.nodeFromJSON(loaded.doc.toJSON())) === text;
    };
    expect(findFailing(staysAsLoaded)).toEqual([]);
  });

  it('keep their bytes below a new paragraph', () => {
    expect(findFailing((text) => typeAtTop(text) === `top\n\n${text}`)).toEqual([]);
  });

  it('show the same words, links and pictures in their written form', () => {
    const showsTheSame = (text: string) =>
      JSON.stringify(shown(rewrite(text))) === JSON.stringify(shown(text));
    // The lists must be equal, so an example that begins to show the same fails here too until it
    // is taken off the list.
    expect(findFailing(showsTheSame)).toEqual(shownOtherwise);
  });

  it('are not changed by a second round', () => {
    expect(findFailing((text) => rewrite(rewrite(text)) === rewrite(text))).toEqual([]);
  });
});
