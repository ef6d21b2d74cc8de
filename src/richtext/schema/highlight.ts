import { isValidCSSStyleValue, markInputRule } from '@tiptap/core';
import { Highlight } from '@tiptap/extension-highlight';
import { resolveHighlightColor } from '../../markdown/dialect/colors';

export const NoteHighlight = Highlight.extend({
  priority: 101,

  addAttributes: () => ({
    color: {
      default: null,
      parseHTML: (element) =>
        [element.getAttribute('data-color'), element.style.backgroundColor].find(isValidCSSStyleValue) ||
        null,
      renderHTML: ({ color }) => {
        if (!isValidCSSStyleValue(color)) return {};
        const background = /^\w+$/.test(color) ? resolveHighlightColor(color) : color;
        return { 'data-color': color, style: `background-color: ${background}; color: inherit` };
      },
    },
  }),

  addInputRules() {
    return [markInputRule({ find: /(?:^|\s)(==([^=\s](?:[^=]*[^=\s])?)==)$/, type: this.type })];
  },

  // The framework's rule would take the middle out of a pasted "a == b, c == d".
  addPasteRules: () => [],
}).configure({ multicolor: true });
