/*
 * Stores the colour of a highlight, reads it from `data-color` before the background, and renders
 * it as both. Text typed between `==` gets the mark.
 */
import { isValidCSSStyleValue } from '@tiptap/core';
import { Highlight } from '@tiptap/extension-highlight';
import { resolveHighlightColor } from '../../../common/markdown/colors';
import { typedMark } from './typedMarks';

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
        // A bare word such as `red` is resolved to a colour, while `#ff0` or `rgb(1, 2, 3)` goes
        // through as it is. `data-color` keeps the stored word either way.
        const background = /^\w+$/.test(color) ? resolveHighlightColor(color) : color;
        return { 'data-color': color, style: `background-color: ${background}` };
      },
    },
  }),

  addInputRules() {
    return [typedMark('==', this.type)];
  },
}).configure({ multicolor: true });
