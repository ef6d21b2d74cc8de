import { Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, type DecorationSet } from '@tiptap/pm/view';
import { ENDLESS_LINE, QUICK_FONT } from '../../editor/source/quickFont';
import { blockDecorations } from './blockDecorations';

const LONG = 50_000;
/** Ends behind a blank or a sign, so that the next parts mostly stay as they are while somebody writes in this one. */
const PART = /.{4000,8000}?[\s,.，。]|.{8000}/gsu;

const key = new PluginKey<DecorationSet>('longTexts');

/**
 * Has the browser shape the letters of a very long paragraph part by part. At once, a megabyte in two scripts would keep it
 * busy for minutes. It parts only what differs in its font, and kerning is on without being named.
 */
export const longTexts = Extension.create({
  name: 'longTexts',

  addProseMirrorPlugins: () => [
    new Plugin({
      key,
      state: blockDecorations('paragraph', partText),
      props: { decorations: (state) => key.getState(state) },
    }),
  ],
});

function partText(block: Node, position: number): Decoration[] {
  const { size } = block.content;
  if (size < LONG) return [];
  const plain = { style: `font-family: ${QUICK_FONT}` };
  const font = size < ENDLESS_LINE ? [] : [Decoration.node(position, position + block.nodeSize, plain)];
  const parts = [...block.textBetween(0, size, undefined, ' ').matchAll(PART)];
  const everyOther = parts.filter((_part, number) => number % 2);
  const kerned = everyOther.map(({ index, 0: text }) => {
    const from = position + 1 + index;
    return Decoration.inline(from, from + text.length, { style: 'font-kerning: normal' });
  });
  return [...font, ...kerned];
}
