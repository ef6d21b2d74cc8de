import { Plugin } from '@tiptap/pm/state';
import { leaveSelectedLine } from '../blocks/leaveLineBelow';

/** What is typed over whole lines takes their place. The next line, at whose start the selection ends, would join it and take its tick. */
export function typeOverLines(): Plugin {
  return new Plugin({
    props: {
      handleKeyDown: ({ state, dispatch }, { key, ctrlKey, metaKey }) => {
        // An input method hides the key that begins a word.
        const isTyped = key === 'Process' || (key.length === 1 && !ctrlKey && !metaKey);
        const { tr } = state;
        if (isTyped && leaveSelectedLine(tr)) dispatch(tr);
        return false;
      },
    },
  });
}
