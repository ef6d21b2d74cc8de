import { type Node, Schema } from '@tiptap/pm/model';

const { text: type } = new Schema({ nodes: { doc: { content: 'text*' }, text: {} } }).nodes;
const texts: Node = Object.getPrototypeOf(type.schema.text(' '));
const cutCopying = texts.cut;

/**
 * For each colour the view cuts once more what is left of the text. The library copies every cut, lest a short piece
 * keep a long text in memory: 30 MB for a key in 20 KB of code. The rest of a text is no short piece, and can share it.
 */
texts.cut = function (from, to) {
  if (from === 0 || to !== undefined || !this.text) return cutCopying.call(this, from, to);
  return this.type.schema.text(this.text.slice(from), this.marks);
};
