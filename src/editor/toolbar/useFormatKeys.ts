import { type RefObject, useEffect, useEffectEvent } from 'react';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { EDITOR_COMMANDS } from './editorCommands';
import { insertCodeBlock, runTextCommand, type ToolActions } from './Tool';

/** By the id of the shortcut. */
const COMMANDS = Object.entries({
  'format.strike': EDITOR_COMMANDS.strike,
  'format.inlineCode': EDITOR_COMMANDS.inlineCode,
  'format.highlight': EDITOR_COMMANDS.highlight,
  'format.bulletList': EDITOR_COMMANDS.bulletList,
  'format.orderedList': EDITOR_COMMANDS.orderedList,
  'format.blockquote': EDITOR_COMMANDS.quote,
  'format.horizontalRule': EDITOR_COMMANDS.divider,
});

/** The keys that the user gave to formats do in the text under the toolbar what its buttons do. */
export function useFormatKeys(toolbar: RefObject<HTMLElement | null>, actions: ToolActions): void {
  const hear = useEffectEvent((event: KeyboardEvent) => {
    if (!shortcutManager.isInitialized || !isInText(event.target)) return;
    shortcutManager.handleKeyEvent(event, {
      ...Object.fromEntries(COMMANDS.map(([id, command]) => [id, () => runTextCommand(command, actions)])),
      'format.codeBlock': () => insertCodeBlock(actions),
    });
  });
  useEffect(() => {
    // Before the editor, which may have a use of its own for the key.
    const area = toolbar.current?.parentElement;
    area?.addEventListener('keydown', hear, true);
    return () => area?.removeEventListener('keydown', hear, true);
  }, [toolbar]);
}

function isInText(target: EventTarget | null): boolean {
  return (
    target instanceof HTMLElement &&
    target.matches('.wysiwyg-editor-content, textarea:not(.wysiwyg-editor-content *)')
  );
}
