import { InputRule, markInputRule } from '@tiptap/core';
import { Bold } from '@tiptap/extension-bold';
import { Italic } from '@tiptap/extension-italic';
import { Strike } from '@tiptap/extension-strike';
import type { MarkType } from '@tiptap/pm/model';

export const NoteBold = Bold.extend({
  addInputRules() {
    const { italic } = this.editor.schema.marks;
    const both = ['***', '___'].map((delimiter) => typedMark(delimiter, this.type, italic));
    return [typedMark('**', this.type), typedMark('__', this.type), ...both];
  },
});

export const NoteItalic = Italic.extend({
  addInputRules() {
    return [typedMark('*', this.type), typedMark('_', this.type), wordGoesOn];
  },
});

export const NoteStrike = Strike.extend({
  addInputRules() {
    return [typedMark('~~', this.type)];
  },
});

const HAN = String.raw`\p{Script=Han}`;
const CHINESE_SIGNS = '\\u3000-\\u303f\\uff00-\\uffef“”‘’…—';
/** Blanks to fill in, with a word of Chinese between them, no word, or a label: `__年__月`, `__/__`, `Name: __Age:__`. */
const BLANKS = String.raw`_+(?!_)(?:[^_]*${HAN}|[^_\p{L}\p{N}]*_)|(?<=[:：]\s*)_+[^_]*[:：]_`;
const LAST_LETTER = String.raw`[\p{L}\p{N}]`;
/** The star of "3米*4米" or "周长=2*长+2*宽" */
const TIMES = String.raw`(?<=\w)\*|(?<=${HAN})\*(?:\d|[^*]*[=+/，。；])`;

/**
 * As in Markdown, words between delimiters touch them on both sides: those of "2 * 3 * 4" stay. So do those inside of a
 * word or a sum, "2*3*4", but in Chinese a mark has words on all sides.
 */
export function typedMark(delimiter: string, type: MarkType, second?: MarkType): InputRule {
  const fence = delimiter.replaceAll('*', '\\*');
  const sign = delimiter.slice(0, 1);
  const words = `[^${sign}\\s](?:[^${sign}]*[^${sign}\\s])?`;
  // The preview reads no underscores between letters, whatever their language.
  const chinese = sign === '_' ? CHINESE_SIGNS : HAN + CHINESE_SIGNS;
  const begins = [
    `(?<=^|[\\s${chinese}])`,
    `(?<=["'([{])(?=.*${LAST_LETTER}${fence}$)`,
    ...(sign === '_' ? [] : [`(?<![${sign}\\\\])(?=${fence}[${chinese}])`]),
  ].join('|');
  const isText = delimiter === '*' ? `(?!${TIMES})` : sign === '_' ? `(?!${BLANKS})` : '';
  const find = new RegExp(`${isText}(?:${begins})${fence}(${words})${fence}$`, 'u');
  const rule = markInputRule({ find, type });
  if (!second) return rule;
  const handler: InputRule['handler'] = (typed) => {
    const { range, state } = typed;
    state.tr.addMark(range.from, range.to, second.create());
    const answer = rule.handler(typed);
    state.tr.removeStoredMark(second);
    return answer;
  };
  return new InputRule({ find, handler });
}

/** As in Markdown, underscores within a word are its own: the next letter of "_get_name" brings them back. */
const wordGoesOn = takenBackBy(/[a-z\d]$/i, '_');

/** Gives a sign back that has just become something else, when what is typed behind it tells that it was meant as text. */
export function takenBackBy(next: RegExp, sign: string): InputRule {
  return new InputRule({
    find: next,
    undoable: false,
    handler: ({ state, commands }) => {
      const isNew = state.plugins.some(
        (plugin) => plugin.spec.isInputRules && plugin.getState(state)?.text === sign,
      );
      return isNew && commands.undoInputRule() ? undefined : null;
    },
  });
}
