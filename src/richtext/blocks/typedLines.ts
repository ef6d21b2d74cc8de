import { type ChainedCommands, Extension, InputRule } from '@tiptap/core';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
import { partLines } from './partLines';

/** The signs that make a block of a paragraph take only their own line, where it has several. */
export const typedLines = Extension.create({
  name: 'typedLines',
  // The rules for whole paragraphs come after it.
  priority: 1100,
  addInputRules: () => [
    new InputRule({
      // A quote that is begun before the first line takes the whole paragraph, as by its button.
      find: /(?:(?:^|(?<=\n))(?:[-+*]|\d+\.|\[ ?\]|#{1,6})|(?<=\n)>) $/,
      handler: ({ range, match: [signs], state: { tr }, chain }) => {
        tr.delete(range.from, range.to);
        if (!partLines(tr, 'each')) return null;
        makeBlock(chain(), signs.trim()).run();
        return undefined;
      },
    }),
  ],
});

function makeBlock(chain: ChainedCommands, signs: string): ChainedCommands {
  const level = signs.startsWith('#') && HEADING_LEVELS.find((one) => one === signs.length);
  if (level) return chain.toggleHeading({ level });
  if (signs === '>') return chain.setBlockquote();
  if (signs.startsWith('[')) return chain.toggleTaskList();
  return signs.endsWith('.') ? beginList(chain, Number.parseInt(signs, 10)) : chain.toggleBulletList();
}

/** Below an item the numbers go on. */
function beginList(chain: ChainedCommands, start: number): ChainedCommands {
  return chain.toggleOrderedList().command(({ tr }) => {
    const { $from } = tr.selection;
    if ($from.node(-2).childCount === 1) tr.setNodeAttribute($from.before(-2), 'start', start);
    return true;
  });
}
