import { type InputRule, markInputRule } from '@tiptap/core';
import { Bold } from '@tiptap/extension-bold';
import { Italic } from '@tiptap/extension-italic';
import { Strike } from '@tiptap/extension-strike';
import type { MarkType } from '@tiptap/pm/model';

export const NoteBold = Bold.extend({
  addInputRules() {
    return [typedMark('**', this.type), typedMark('__', this.type)];
  },
});

export const NoteItalic = Italic.extend({
  addInputRules() {
    return [typedMark('*', this.type), typedMark('_', this.type)];
  },
});

export const NoteStrike = Strike.extend({
  addInputRules() {
    return [typedMark('~~', this.type)];
  },
});

/** As in Markdown, words between delimiters touch them on both sides: those of "2 * 3 * 4" stay. */
export function typedMark(delimiter: string, type: MarkType): InputRule {
  const fence = delimiter.replaceAll('*', '\\*');
  const sign = delimiter.slice(0, 1);
  const words = `[^${sign}\\s](?:[^${sign}]*[^${sign}\\s])?`;
  return markInputRule({ find: new RegExp(`(?:^|\\s)(${fence}(${words})${fence})$`), type });
}
