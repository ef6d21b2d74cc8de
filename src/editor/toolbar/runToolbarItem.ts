import type { Editor } from '@tiptap/core';
import { applyFormatAction, CLEAR_FORMAT } from './applyFormatAction';
import type { EditorCommand, SpecialCommand } from './editorCommands';

type Markers = readonly [marker: string, suffix?: string, placeholder?: string];

/** What stands for a command where there is no room for its menu. Those that need a dialog aren't here. */
const SHORT_FORMS: { readonly [Type in SpecialCommand['type']]?: Markers } = {
  clearFormat: [CLEAR_FORMAT],
  heading: ['## '],
  codeBlock: ['```'],
  wikiLink: ['[[', ']]', '笔记标题'],
  colorMenu: ['@red{', '}'],
  calloutMenu: ['> [!note] ', '\n> ', '内容'],
};

/** Applies a command of the catalogue to the rich-text editor with a single click. */
export function runToolbarItem(editor: Editor | null | undefined, command: EditorCommand | undefined): void {
  const markers = command && findMarkers(command);
  if (editor && markers) applyFormatAction(editor, ...markers);
}

function findMarkers(command: EditorCommand): Markers | undefined {
  if ('inline' in command) return command.inline;
  if ('block' in command) return [command.block];
  if ('insert' in command) return [command.insert];
  return 'type' in command ? SHORT_FORMS[command.type] : undefined;
}
