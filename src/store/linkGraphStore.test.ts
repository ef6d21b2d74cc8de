/*
 * Checks what the link graph holds after notes are rebuilt, indexed and removed, and tests the
 * link parser and the search for linking notes on their own. The store is shared by the tests, so
 * it is emptied before each one. Maps are compared by identity where the store must stay silent,
 * because it publishes when one of its four maps is another object.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { extractWikiLinkTargets } from '../../common/markdown/wikiLinks';
import { findLinkingIds, type LinkedNote } from '../utils/links/linkIndex';
import { useLinkGraphStore } from './linkGraphStore';

const note = (
  id: number,
  title: string,
  content: string,
  note_type: LinkedNote['note_type'] = 'markdown',
) => ({
  id,
  title,
  content,
  note_type,
});
const graph = () => useLinkGraphStore.getState();

beforeEach(() => graph().rebuildFromNotes([]));

// In these rows a target is cut at | or #, trimmed, and dropped when nothing is left. A fence ends
// with its own marks: in the fourth row ~~~ closes before [[A]], so the ``` inside it opens
// nothing.
it.each([
  ['[[Plan|see here]] [[Plan#Goals]] [[plan]]', ['Plan', 'Plan', 'plan']],
  ['[[ Plan ]] [[#Goals]] [[]] [[a\nb]]', ['Plan']],
  ['```\n[[A]]\n``` ~~~[[B]]~~~ `[[C]]` [[D]]', ['D']],
  ['~~~ ``` ~~~ [[A]] ```', ['A']],
  ['\\[\\[A\\]\\]', ['A']],
  ['[[a]b]] [[[[c]]', ['[[c']],
  [null, []],
])('finds the targets in %j', (content, targets) => {
  expect(extractWikiLinkTargets(content)).toEqual(targets);
});

it('knows who links to a title, however it is written', () => {
  graph().rebuildFromNotes([
    note(1, 'Plan', ''),
    note(2, 'a', '[[plan#x]] and [[PLAN]]'),
    note(3, 'b', '[[Plan]]'),
    note(4, 'board', '[[Plan]]', 'whiteboard'),
  ]);
  expect(graph().getBacklinkIds('PLAN')).toEqual([2, 3]);
  expect(graph().getOutgoingTargets(2)).toEqual(['plan']);
  expect(graph().getOutgoingTargets(4)).toEqual([]);
  expect(graph().titleById.get(4)).toBe('board');

  // Indexing note 2 again moves it behind note 3, though its links are the same.
  graph().indexNote(note(2, 'renamed', '[[plan#x]] and [[PLAN]]'));
  expect(graph().getBacklinkIds('plan')).toEqual([3, 2]);
});

it('keeps the links both ways in step through every change', () => {
  graph().rebuildFromNotes([note(1, 'a', '[[x]] [[y]]'), note(2, 'b', '[[y]]')]);
  graph().indexNotes([note(1, 'a', '[[Z]] [[y]]'), note(3, 'c', '[[y]]'), note(2, 'b', 'none')]);
  graph().removeNote(3);
  graph().removeNote(99);
  expect(graph().outgoing).toEqual(new Map([[1, new Set(['z', 'y'])]]));
  expect(graph().outgoingDisplay).toEqual(new Map([[1, new Map(Object.entries({ z: 'Z', y: 'y' }))]]));
  // x has lost its last link, so its key must go too and not hold an empty set.
  expect(graph().incoming).toEqual(
    new Map([
      ['y', new Set([1])],
      ['z', new Set([1])],
    ]),
  );
  expect(graph().titleById).toEqual(
    new Map(Object.entries({ 1: 'a', 2: 'b' }).map(([id, title]) => [+id, title])),
  );
});

it('publishes only what changed', () => {
  const notes = [note(1, 'a', '[[x]]'), note(2, 'b', 'no links')];
  graph().rebuildFromNotes(notes);
  const before = graph();
  const hear = vi.fn();
  const stop = useLinkGraphStore.subscribe(hear);

  // Copies, so the silence can't come from meeting the same objects again.
  graph().rebuildFromNotes(notes.map((same) => ({ ...same })));
  graph().indexNote(note(1, 'a', 'more text around [[x]]'));
  graph().indexNote(note(2, 'b', 'still none'));
  expect(hear).not.toHaveBeenCalled();

  graph().indexNote(note(1, 'new', '[[x]]'));
  expect(hear).toHaveBeenCalledOnce();
  expect(graph().titleById).not.toBe(before.titleById);
  expect(graph().outgoing).toBe(before.outgoing);
  expect(graph().incoming).toBe(before.incoming);

  // Just the spelling changes: the key stays x, so the incoming map must survive as it is.
  graph().indexNote(note(1, 'new', '[[X]]'));
  expect(graph().getOutgoingTargets(1)).toEqual(['X']);
  expect(graph().incoming).toBe(before.incoming);
  stop();
});

it.each([
  ['C', [4]],
  ['C# 入门', [5]],
  ['选电脑 | 知乎', [6]],
  ['', []],
])('finds who links to %j among titles that begin alike', (title, ids) => {
  // A # may belong to a title. Note 5 links to the existing title "C# 入门" and not to C, while
  // "C#指针" is no title here and counts as a heading in C.
  const notes = [
    note(1, 'C', ''),
    note(2, 'C# 入门', ''),
    note(3, '选电脑 | 知乎', ''),
    note(4, 'a', '[[C#指针]] [[#入门]]'),
    note(5, 'b', '[[C# 入门#一]]'),
    note(6, 'c', '| [[选电脑 \\| 知乎]] |'),
  ];
  expect([...findLinkingIds(notes, title)]).toEqual(ids);
});
