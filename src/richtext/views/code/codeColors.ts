import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, type DecorationSet } from '@tiptap/pm/view';
import { blockDecorations } from '../../extensions/blockDecorations';
import { textAttribute } from '../../schema/attributes';
import { lowlight } from '../../schema/codeBlock';
import './quickCuts';

type Tokens = ReturnType<typeof lowlight.highlight>['children'];

const key = new PluginKey<DecorationSet>('codeColors');

/**
 * Colours code as the preview does. The framework's plugin would colour every block of the note anew for a key in one
 * of them, and guess a language for plain text.
 */
export function codeColors(): Plugin {
  return new Plugin({
    key,
    state: blockDecorations('codeBlock', colorBlock),
    props: { decorations: (state) => key.getState(state) },
  });
}

function colorBlock(block: Node, position: number): Decoration[] {
  const language = textAttribute(block, 'language');
  if (!language || !lowlight.registered(language)) return [];
  const decorations: Decoration[] = [];
  let at = position + 1;
  const visit = (tokens: Tokens, classes: readonly string[]) => {
    for (const token of tokens) {
      if (token.type === 'element')
        visit(token.children, [...classes, ...[token.properties.className ?? []].flat().map(String)]);
      if (token.type !== 'text') continue;
      const end = at + token.value.length;
      if (classes.length > 0) decorations.push(Decoration.inline(at, end, { class: classes.join(' ') }));
      at = end;
    }
  };
  visit(lowlight.highlight(language, block.textContent).children, []);
  return decorations;
}
