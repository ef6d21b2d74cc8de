import { Extension } from '@tiptap/core';
import { ListItem } from '@tiptap/extension-list';

/** In Markdown an item may begin with any block. Lists are left out, or typing "- " in an item would nest one there. */
export const NoteListItem = ListItem.extend({
  content:
    '(paragraph | heading | blockquote | codeBlock | image | blockMath | table | verbatimBlock) block*',
});

/** A tight list is stored without blank lines between its items. */
export const TightLists = Extension.create({
  name: 'tightLists',
  addGlobalAttributes: () => [
    {
      types: ['bulletList', 'orderedList', 'taskList'],
      attributes: {
        tight: {
          default: true,
          parseHTML: (element) =>
            element.getAttribute('data-tight') === 'true' || !element.querySelector('p'),
          renderHTML: ({ tight }) => (tight ? { class: 'tight', 'data-tight': 'true' } : {}),
        },
      },
    },
  ],
});
