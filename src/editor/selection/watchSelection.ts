import type { Editor } from '@tiptap/core';
import type { SettingsCopy } from '../../store/main/settingsCopy';
import type { DocRange } from './aiAssistHighlight';
import { caretAnchor, menuAnchor, type PanelAnchor, pointerAnchor } from './panelPlacement';

/** The browser and the editor settle the selection only after the button is released. */
const SETTLE_MS = 50;
const SHORTEST_TEXT = 2;

export type PanelMode = Exclude<SettingsCopy['aiPanelMode'], 'disabled'>;

export interface SelectedText extends DocRange {
  readonly text: string;
}

export interface PanelControls {
  readonly open: (anchor: PanelAnchor | undefined, selected: SelectedText | null) => void;
  readonly move: (anchor: PanelAnchor | undefined) => void;
  readonly close: () => void;
  readonly contains: (target: EventTarget | null) => boolean;
}

/** Nothing when too little is selected to work on. */
export function readSelection(editor: Editor): SelectedText | null {
  const { from, to } = editor.state.selection;
  return ifLongEnough({ from, to, text: readCopiedText(editor) });
}

/** As it is copied: with its lines and formulas. A whole copy would also read all pictures. */
function readCopiedText({ view }: Editor): string {
  let slice = view.state.selection.content();
  view.someProp('transformCopied', (change) => {
    slice = change(slice, view);
  });
  return view.someProp('clipboardTextSerializer', (write) => write(slice, view)) ?? '';
}

/** Opens, moves and closes the panel by what happens in the rich-text editor, until the signal is given. */
export function watchRichText(
  editor: Editor,
  mode: PanelMode,
  panel: PanelControls,
  signal: AbortSignal,
): void {
  if (mode === 'always') followCaret(editor, panel, signal);
  else openByRightClick(editor, panel, signal);
}

export function watchTextArea(
  area: HTMLTextAreaElement,
  mode: PanelMode,
  panel: PanelControls,
  signal: AbortSignal,
): void {
  const open = (event: MouseEvent) => {
    const { selectionStart: from, selectionEnd: to, value } = area;
    const selected = ifLongEnough({ from, to, text: value.slice(from, to) });
    if (selected) panel.open(pointerAnchor(event), selected);
  };
  if (mode === 'always') afterLeftRelease(area, open, signal);
  else area.addEventListener('contextmenu', open, { signal });
}

function openByRightClick(editor: Editor, panel: PanelControls, signal: AbortSignal): void {
  const moveToMenu = () => {
    const menu = document.querySelector('[data-editor-context-menu]');
    if (menu && !signal.aborted) panel.move(menuAnchor(menu));
  };
  const open = (event: MouseEvent) => {
    const selected = readSelection(editor);
    if (!selected) return;
    panel.open(pointerAnchor(event), selected);
    // The same click opens the editor's menu, which takes a frame to appear and one to find its place.
    requestAnimationFrame(() => requestAnimationFrame(moveToMenu));
  };
  const close = () => {
    if (!panel.contains(document.activeElement)) panel.close();
  };
  editor.view.dom.addEventListener('contextmenu', open, { signal });
  editor.on('selectionUpdate', close);
  signal.addEventListener('abort', () => editor.off('selectionUpdate', close));
}

function followCaret(editor: Editor, panel: PanelControls, signal: AbortSignal): void {
  const { dom } = editor.view;
  let isSelecting = false;
  const press = () => {
    isSelecting = true;
  };
  const release = (event: MouseEvent) => {
    // A click elsewhere in the window is not about this text.
    if (isSelecting) panel.open(pointerAnchor(event), readSelection(editor));
    isSelecting = false;
  };
  // Under the pointer the panel would get in the way of the selection.
  const follow = () => isSelecting || panel.move(caretAnchor(editor));
  dom.addEventListener('mousedown', (event) => event.button === 0 && press(), { signal });
  afterLeftRelease(dom.ownerDocument.documentElement, release, signal);
  editor.on('transaction', follow);
  signal.addEventListener('abort', () => editor.off('transaction', follow));
  panel.open(caretAnchor(editor), null);
}

function afterLeftRelease(element: HTMLElement, act: (event: MouseEvent) => void, signal: AbortSignal): void {
  const release = (event: MouseEvent) => {
    if (event.button === 0) setTimeout(() => signal.aborted || act(event), SETTLE_MS);
  };
  element.addEventListener('mouseup', release, { signal });
}

function ifLongEnough(selected: SelectedText): SelectedText | null {
  return selected.text.trim().length >= SHORTEST_TEXT ? selected : null;
}
