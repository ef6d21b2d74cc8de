import { type ChainedCommands, Extension, InputRule } from '@tiptap/core';
import type { ResolvedPos } from '@tiptap/pm/model';
import { HEADING_LEVELS } from '../../editor/toolbar/applyFormatAction';
import { firstNumber, isList } from '../bridge/writing/listRules';
import { partLines } from './partLines';

/** Below the first line of a paragraph, or behind the tag of a callout. */
const LINE_START = '(?<=\\n|^\\[!\\w+\\][-+]? )';
const SIGNS = '[-+*]|\\d+\\.|\\[ ?\\]|#{1,6}';
/** Before the first line these take the whole paragraph, as by their buttons. */
const SIGNS_FOR_ALL = '>|(?:`{3,}|~{3,})[^\\s`~]*';

/** The signs that make a block of a paragraph take only their own line, where it has several. */
export const typedLines = Extension.create({
  name: 'typedLines',
  // The rules for whole paragraphs come after it.
  priority: 1100,
  addInputRules: () => [
    // Who types the signs of an item out of habit has them already. Undo brings them back.
    new InputRule({
      find: /^(?:(?:[-+*]|\d+[.)]|\[[ xX]?\]) |\d+、)$/,
      handler: ({ range, match: [typed], state: { tr } }) => {
        const $line = tr.doc.resolve(range.from);
        if ($line.index(-1) > 0 || !isOwnSign($line, typed.trim())) return null;
        tr.delete(range.from, range.to);
        if (/x/i.test(typed)) tr.setNodeAttribute($line.before(-1), 'checked', true);
        return undefined;
      },
    }),
    // The first one of a list below an item says what kind of list that is.
    new InputRule({
      find: /^(?:[-+*]|\d+\.) $/,
      handler: ({ range, match: [typed], state: { tr }, chain }) => {
        const $line = tr.doc.resolve(range.from);
        const list = $line.depth > 3 ? $line.node(-2) : undefined;
        const isFirst =
          list?.childCount === 1 && $line.index(-1) === 0 && /^(?:bullet|ordered)List$/.test(list.type.name);
        if (!isFirst || !$line.node(-3).type.name.endsWith('Item')) return null;
        tr.delete(range.from, range.to);
        makeBlock(chain(), typed.trim()).run();
        return undefined;
      },
    }),
    new InputRule({
      find: new RegExp(`(?:(?:^|${LINE_START})(?:${SIGNS})|${LINE_START}(?:${SIGNS_FOR_ALL})) $`),
      handler: ({ range, match: [signs], state: { tr }, chain }) => {
        tr.delete(range.from, range.to);
        if (!partLines(tr, 'each')) return null;
        makeBlock(chain(), signs.trim()).run();
        return undefined;
      },
    }),
  ],
});

function isOwnSign($line: ResolvedPos, typed: string): boolean {
  const list = $line.node(-2);
  if (!isList(list)) return false;
  if (list.type.name === 'orderedList')
    return Number.parseInt(typed, 10) === firstNumber(list) + $line.index(-2);
  return /^[-+*]/.test(typed) || (list.type.name === 'taskList' && typed.startsWith('['));
}

function makeBlock(chain: ChainedCommands, signs: string): ChainedCommands {
  const level = signs.startsWith('#') && HEADING_LEVELS.find((one) => one === signs.length);
  if (level) return chain.toggleHeading({ level });
  if (signs === '>') return chain.setBlockquote();
  if (signs.startsWith('[')) return chain.toggleTaskList();
  const [, fence, language] = /^(`+|~+)(.*)/.exec(signs) ?? [];
  if (fence) return chain.setNode('codeBlock', { fence, language: language || null });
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
