/*
 * Keeps the state of a floating panel for selected text and ties it to the field the text comes
 * from. A watcher, on the rich-text editor if there is one and otherwise on a text area, calls the
 * controls made here, and these set the position, the text and the open flag that the caller draws
 * from. When the source or the mode changes, the old watcher is aborted and the panel closed
 * before the next one starts.
 */
import type { Editor } from '@tiptap/core';
import {
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { PanelPosition } from '../../ui/floatingPanel/panelPosition';
import { useDraggablePanel } from '../../ui/floatingPanel/useDraggablePanel';
import { hideAiAssistSelection, showAiAssistSelection } from './aiAssistHighlight';
import {
  PANEL_VIEWPORT_MARGIN,
  type PanelAnchor,
  placeBy,
  SELECTION_PANEL_HEIGHT,
  SELECTION_PANEL_WIDTH,
} from './panelPlacement';
import {
  type PanelControls,
  type PanelMode,
  type SelectedText,
  watchRichText,
  watchTextArea,
} from './watchSelection';

export interface SelectionSource {
  readonly editor?: Editor | null;
  /** Without an editor: the text area, or an element around it. */
  readonly textareaRef?: RefObject<HTMLElement | null>;
}

/** Whether the panel is open, where it is, and which text it works on. */
export function useSelectionPanel({ editor, textareaRef }: SelectionSource, mode: PanelMode) {
  const panelRef = useRef<HTMLDivElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [selected, setSelected] = useState<SelectedText | null>(null);
  const [position, setPosition] = useState<PanelPosition | null>(null);
  const { dragging, handleDragStart, clampPosition } = useDraggablePanel({
    panelRef,
    position,
    setPosition,
    margin: PANEL_VIEWPORT_MARGIN,
    estimatedWidth: SELECTION_PANEL_WIDTH,
    estimatedHeight: SELECTION_PANEL_HEIGHT,
  });

  const close = useCallback(() => {
    setIsOpen(false);
    setSelected(null);
  }, []);
  // As an effect event it reads the latest `dragging` without being a dependency of the watching
  // effect. Otherwise the start of a drag would set up the watcher anew, and its cleanup would
  // close the panel.
  const move = useEffectEvent((anchor: PanelAnchor | undefined) => {
    if (!anchor || dragging) return;
    // Before the panel is drawn its height is missing or 0, and `||` replaces both by the assumed
    // height.
    const { x, y } = placeBy(anchor, panelRef.current?.offsetHeight || SELECTION_PANEL_HEIGHT);
    setPosition(clampPosition(x, y));
  });
  // Only now can it be measured, and it may be wider than was assumed.
  useLayoutEffect(() => {
    if (isOpen) setPosition((placed) => placed && clampPosition(placed.x, placed.y));
  }, [isOpen, clampPosition]);

  useEffect(() => {
    const controls: PanelControls = {
      open: (anchor, text) => {
        // Without an anchor the position stays as it was, yet the panel still opens.
        move(anchor);
        setSelected(text);
        setIsOpen(true);
      },
      move: (anchor) => move(anchor),
      close,
      contains: (target) => target instanceof Node && panelRef.current?.contains(target) === true,
    };
    const watching = new AbortController();
    const area = findTextArea(textareaRef?.current);
    if (editor) watchRichText(editor, mode, controls, watching.signal);
    else if (area) watchTextArea(area, mode, controls, watching.signal);
    // Aborting comes first, so that no late event of the old source opens the panel again after it
    // was closed.
    return () => {
      watching.abort();
      close();
    };
  }, [editor, textareaRef, mode, close]);

  useEffect(() => {
    if (!selected) return;
    showAiAssistSelection(editor, selected);
    return () => hideAiAssistSelection(editor);
  }, [editor, selected]);

  useEffect(() => {
    if (!isOpen) return;
    const closeByEscape = (event: KeyboardEvent) => event.key === 'Escape' && close();
    // Ahead of the editor's menu, which keeps the key that closes it to itself.
    window.addEventListener('keydown', closeByEscape, true);
    // The `true` is needed here too: a listener is removed only if its capture flag matches.
    return () => window.removeEventListener('keydown', closeByEscape, true);
  }, [isOpen, close]);

  return { panelRef, isOpen, selected, position, dragging, handleDragStart, close };
}

function findTextArea(element: HTMLElement | null | undefined): HTMLTextAreaElement | null | undefined {
  return element instanceof HTMLTextAreaElement ? element : element?.querySelector('textarea');
}
