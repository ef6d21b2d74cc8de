import type { Editor } from '@tiptap/core';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { HEADING_LEVELS } from './applyFormatAction';
import type { EditorCommandId } from './editorCommands';

/** What the editor calls the mark or node of a command. */
const TYPES = {
  bold: 'bold',
  italic: 'italic',
  strike: 'strike',
  inlineCode: 'code',
  highlight: 'highlight',
  bulletList: 'bulletList',
  orderedList: 'orderedList',
  taskList: 'taskList',
  quote: 'blockquote',
  link: 'link',
  heading: 'heading',
  codeBlock: 'codeBlock',
} as const satisfies { readonly [Id in EditorCommandId]?: string };

interface ActiveTools {
  /** The commands whose format the selection has. */
  readonly activeIds: readonly string[];
  readonly headingLevel: number | undefined;
}

/** Follows the selection of the rich-text editor, and draws anew only when its formats are others. */
export function useActiveTools(editor: Editor | null): ActiveTools {
  const subscribe = useCallback(
    (notify: () => void) => {
      // Also a change of the selection or of the focus is a transaction.
      editor?.on('transaction', notify);
      return () => editor?.off('transaction', notify);
    },
    [editor],
  );
  const ids = useSyncExternalStore(subscribe, () => listActive(editor).join(' '));
  const headingLevel = useSyncExternalStore(subscribe, () => findHeadingLevel(editor));
  return useMemo(() => ({ activeIds: ids.split(' '), headingLevel }), [ids, headingLevel]);
}

function listActive(editor: Editor | null): string[] {
  if (!editor || editor.isDestroyed) return [];
  return Object.entries(TYPES).flatMap(([id, type]) => (editor.isActive(type) ? [id] : []));
}

function findHeadingLevel(editor: Editor | null): number | undefined {
  if (!editor || editor.isDestroyed || !editor.isActive('heading')) return undefined;
  return HEADING_LEVELS.find((level) => editor.isActive('heading', { level }));
}
