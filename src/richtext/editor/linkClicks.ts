import { Extension } from '@tiptap/core';
import { type EditorState, NodeSelection, Plugin, Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import type { MouseEvent as ReactMouseEvent } from 'react';
import { isStoredFilePath } from '../../../common/markdown/storedFiles';
import { findOpener, followWikiLink } from '../../markdown/preview/answerClick';
import { caretNear } from './carets';
import type { WYSIWYGEditorProps } from './editorFace';
import { followSelection } from './followSelection';
import { isInSight } from './isInSight';

interface Press {
  readonly target: EventTarget | null;
  readonly x: number;
  readonly y: number;
  /** None when the user was writing elsewhere. */
  readonly state: EditorState | null;
}

/** The latest in each editor. */
const presses = new WeakMap<EditorView, Press>();
/** A hand isn't quite still. */
const CLICK_DISTANCE = 8;

/** A click opens links to notes, todos and files. In a web link it only sets the caret: that opens from its bubble. */
export const linkClicks = Extension.create({
  name: 'linkClicks',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleDOMEvents: {
          mousedown: (view, { target, clientX: x, clientY: y }) => {
            presses.set(view, { target, x, y, state: view.hasFocus() ? view.state : null });
          },
          click: openLocalLink,
        },
      },
    }),
  ],
});

function openLocalLink(view: EditorView, event: MouseEvent): boolean {
  const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href]');
  const pressed = presses.get(view)?.target;
  // The parts of the text that answer clicks themselves let no press through.
  if (!link || !(pressed instanceof Node && link.contains(pressed))) return false;
  const written = link.getAttribute('href') ?? '';
  const open = (/^(?:app|file):\/\//i.test(written) || isStoredFilePath(written)) && findOpener(link);
  if (!open) return false;
  event.preventDefault();
  if (isMeant(view, link, event)) void open();
  return true;
}

export function answerWikiLinkClick(
  event: ReactMouseEvent,
  view: EditorView,
  open: WYSIWYGEditorProps['onWikiLinkClick'],
): void {
  const link =
    event.target instanceof Element ? event.target.closest<HTMLElement>('a[data-wiki-target]') : null;
  if (!link?.dataset.wikiTarget) return;
  event.preventDefault();
  event.stopPropagation();
  if (isMeant(view, link, event)) followWikiLink(link, open);
}

/**
 * Whether the click follows the link: a drag and a double click select words. Who has looked something up writes on where they
 * were, and not within the link.
 */
function isMeant(
  view: EditorView,
  link: Element,
  { detail, shiftKey, clientX, clientY }: Pick<MouseEvent, 'detail' | 'shiftKey' | 'clientX' | 'clientY'>,
): boolean {
  const press = presses.get(view);
  presses.delete(view);
  if (!press) return true;
  if (detail > 1 || shiftKey || Math.hypot(clientX - press.x, clientY - press.y) > CLICK_DISTANCE)
    return false;
  const place =
    findCaret(view, press) ?? caretNear(view.state.doc, view.posAtDOM(link, link.childNodes.length));
  view.dispatch(view.state.tr.setSelection(place));
  // A tap has moved the browser's caret, of which the editor would hear only now.
  view.focus();
  return true;
}

/** Nothing for who was writing elsewhere, or has only scrolled through the text, whose caret still waits out of sight at its start. */
function findCaret(view: EditorView, { state }: Press): Selection | undefined {
  if (!state) return undefined;
  const { doc } = view.state;
  const selection = followSelection(state, doc);
  if (selection.eq(Selection.atStart(doc)) && !isInSight(view, selection.from)) return undefined;
  // The next letter would replace words that stayed selected.
  return selection.empty || selection instanceof NodeSelection ? selection : caretNear(doc, selection.to);
}
