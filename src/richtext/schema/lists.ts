import { Extension, InputRule } from '@tiptap/core';
import { BulletList, ListItem, OrderedList } from '@tiptap/extension-list';
import type { ResolvedPos } from '@tiptap/pm/model';

/** In Markdown an item may begin with any block but a list. */
export const NoteListItem = ListItem.extend({
  content:
    '(paragraph | heading | blockquote | codeBlock | image | blockMath | table | verbatimBlock) block*',
});

export const NoteBulletList = BulletList.extend({
  addInputRules() {
    return (this.parent?.() ?? []).map(outsideItems);
  },
});

export const NoteOrderedList = OrderedList.extend({
  addInputRules() {
    return (this.parent?.() ?? []).map(outsideItems);
  },
});

/** Whoever types "- " at the start of an item does so out of habit. The rule would put a list into a quote there. */
function outsideItems({ find, handler, undoable }: InputRule): InputRule {
  return new InputRule({
    find,
    undoable,
    handler: (props) => (isAtItemStart(props.state.doc.resolve(props.range.from)) ? null : handler(props)),
  });
}

/** Whether it is in the first block of an item that is no task. */
export function isAtItemStart($position: ResolvedPos): boolean {
  return $position.depth > 1 && $position.node(-1).type.name === 'listItem' && $position.index(-1) === 0;
}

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
