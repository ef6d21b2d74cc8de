/*
 * Checks the way from stored Markdown to a document and back. Untouched blocks must come out with
 * the bytes they were loaded with, while new or changed ones are written in the editor's own
 * spelling. The cases reorder loaded nodes, mix in freshly read ones, or edit through a transform,
 * then compare the whole text.
 */
import { Fragment, type Node } from '@tiptap/pm/model';
import { Transform } from '@tiptap/pm/transform';
import { expect, it } from 'vitest';
import { LoadedMarkdown } from './LoadedMarkdown';
import { markdownToFragment } from './readMarkdown';
import { previewHtml, rewrite, schema, typeAtTop } from './testRoundTrip';

const EVERY_CONSTRUCT = `# 标题 *a* **b** ~~c~~ \`d\`

==high **light**== =={#ef4444}red== =={green}green== ++under++ {red}long{/} {color:blue}long{/color} @green{short}
<span style="color:#123456">html</span> #tag #标签 \\#none [[Note#Part|alias]] $a_b$ and 5 \\$

![[Note#Part]]

> [!tip] Title
> body

::: warning Mind

- in a container

:::

$$
E=mc^2
$$

:::zezar-table v=1
{"version":1,"rows":[[{"text":"a*\\nb","colspan":2,"rowspan":1,"header":true}],[{"text":"<c>","colspan":1,"rowspan":1,"header":false},{"text":"d","colspan":1,"rowspan":1,"header":false}]]}
:::

| a | b |
| --- | ---: |
| c | d |

- [ ] open
- [x] [linked](app://todo/abc)

[note](<app://note/1>) [file](attachments/a.pdf) https://a.b/c_d

[待办清单](<app://todo-list/note%2F1>)

[关联画布](app://whiteboard/1)

[Habit](app://widget/2)

![alt](images/a.png)

![录音](audio/rec_1.ogg)

![report](attachments/0a.pdf)

\`\`\`js
a  ==b==
\`\`\`

---
`;

/** Each of `order` is the index of a loaded top-level node, or the Markdown of new ones. */
function rearrange(text: string, order: readonly (number | string)[]): string {
  const loaded = new LoadedMarkdown(schema, text);
  // A number reuses the loaded node itself, which has a stored spelling to keep. A string is
  // parsed apart from the loaded text, so its nodes have none there.
  const nodes = order.flatMap((entry): readonly Node[] =>
    typeof entry === 'number' ? [loaded.doc.child(entry)] : markdownToFragment(schema, entry).content,
  );
  // An order that leaves the nodes as loaded would return the stored text as a whole; any other
  // goes through the block by block writer.
  return loaded.write(loaded.doc.copy(Fragment.from(nodes)));
}

it('brings every construct of a note back whole', () => {
  // With a line typed above, the document counts as edited, so the blocks below have to keep their
  // bytes through the writer and not by the shortcut for unedited texts.
  expect(typeAtTop(EVERY_CONSTRUCT)).toBe(`top\n\n${EVERY_CONSTRUCT}`);
  expect(rewrite(EVERY_CONSTRUCT)).toBe(EVERY_CONSTRUCT);
  expect(previewHtml(EVERY_CONSTRUCT)).toContain('colspan="2"');
  const { doc } = new LoadedMarkdown(schema, EVERY_CONSTRUCT);
  const verbatim = doc.children.filter(({ type }) => type.name === 'verbatimBlock');
  // The two fences of the container are blocks of their own that hold their source line, and the
  // list between them stays an ordinary list.
  expect(verbatim.map(({ attrs }) => attrs.source)).toEqual(['::: warning Mind', ':::']);
});

// Neighbours decide much of what is written. Two bullet lists side by side would read as one, so
// the second changes its sign to "*". A fence left open would swallow the block that now follows,
// so it is closed. In "_a_ ![b](c) _d_" one source line gives three nodes: with all three in place
// its bytes stay, with one gone the rest is written anew and "_a_" becomes "*a*".
it.each<[string, string, (number | string)[], string]>([
  ['a changed neighbour gets its blank line', '# a #\n_b_\n* c', [0, 'new', 2], '# a #\n\nnew\n\n* c'],
  ['moved blocks keep their bytes', '_a_\n***\n+ b', [2, 0, 1], '+ b\n\n_a_\n***'],
  ['equal blocks keep their own spelling', '***\n___', ['---', 1, 0], '---\n\n___\n\n***'],
  [
    'a block of several nodes stays while all do',
    '_a_ ![b](c) _d_',
    ['new', 0, 1, 2],
    'new\n\n_a_ ![b](c) _d_',
  ],
  ['and is written when one goes', '_a_ ![b](c) _d_', [0, 1], '*a*\n\n![b](c)'],
  ['an open fence is closed', '_a_\n~~~\nb', [0, 1, 'new'], '_a_\n\n```\nb\n```\n\nnew'],
  ['indented code is fenced below a list', '    code', ['- a', 0], '- a\n\n```\ncode\n```'],
  ['two lists stay two', '- a\n\nb\n\n- c', [0, 2], '- a\n\n* c'],
  ['an open formula takes no later one', '$$ a', [0, '$$x$$'], '\\$\\$ a\n\n$$\nx\n$$'],
  ['a link outlives its definition', '[a]\n\n_b_\n\n[a]: https://a.b', [0, 1], '[a](<https://a.b>)\n\n_b_'],
  ['typed brackets make no link by label', '[a]: b', ['[a]', 0], '[a\\]\n\n[a]: b'],
  [
    'an embed takes its one form',
    '[B](app://whiteboard/1)',
    ['new', 0],
    'new\n\n[关联画布](app://whiteboard/1)',
  ],
])('%s', (_title, text, order, stored) => {
  expect(rearrange(text, order)).toBe(stored);
});

it('takes marks on wiki links for no edit', () => {
  const text = '_[[a]]_\n\n\n[b](app://todo/1)';
  const loaded = new LoadedMarkdown(schema, text);
  // The extra line break in the text makes an empty paragraph the second node. The size of the
  // first node is where it starts, and one more is the place inside it.
  const emptyLine = loaded.doc.child(0).nodeSize + 1;
  // Removing the mark is a real step, as the next check makes sure, so the comparison does meet a
  // changed document and must still call it unedited.
  const edit = new Transform(loaded.doc).removeMark(0, emptyLine, schema.marks.wikiLink);
  expect(edit.steps).toHaveLength(1);
  expect(loaded.write(edit.doc)).toBe(text);
  // A letter in the empty paragraph is an edit. The first block keeps its underscores, while the
  // link below is now written as a task.
  expect(loaded.write(edit.insert(emptyLine, schema.text('c')).doc)).toBe(
    '_[[a]]_\n\nc\n\n- [ ] [b](app://todo/1)',
  );
});
