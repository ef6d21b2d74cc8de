/*
 * Keeps a text color as a mark on a span with an inline style. Parsing reads the color from the
 * element and rendering writes it back if it passes as a CSS value; the commands set, remove or
 * toggle the mark.
 */
import { isValidCSSStyleValue, Mark } from '@tiptap/core';
import { SPELLING } from './attributes';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textColor: {
      setTextColor: (color: string) => ReturnType;
      unsetTextColor: () => ReturnType;
      toggleTextColor: (color: string) => ReturnType;
    };
  }
}

export const TextColor = Mark.create({
  name: 'textColor',
  priority: 101,

  addAttributes: () => ({
    color: {
      default: null,
      parseHTML: (element) => element.style.color || null,
      renderHTML: ({ color }) => (isValidCSSStyleValue(color) ? { style: `color: ${color}` } : {}),
    },
    /** How the note opened it when that was no HTML: `@red{` or `{red}`. */
    opener: SPELLING,
  }),

  // The selector also meets `background-color`, so `getAttrs` asks for a real `color`, and `false`
  // turns the rule down.
  parseHTML: () => [
    { tag: 'span[style*="color"]', getAttrs: (element) => (element.style.color ? null : false) },
  ],
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],

  addCommands() {
    return {
      // `setMark` keeps the attributes it isn't given, so without `opener: null` a recolored text
      // would hold on to its old opener.
      setTextColor:
        (color) =>
        ({ commands }) =>
          commands.setMark(this.name, { color, opener: null }),
      unsetTextColor:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name),
      toggleTextColor:
        (color) =>
        ({ commands, editor }) =>
          editor.isActive(this.name, { color }) ? commands.unsetTextColor() : commands.setTextColor(color),
    };
  },
});
