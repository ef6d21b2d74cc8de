/*
 * Ties note cards to the store and to the mouse. One effect refreshes them at once and after each
 * change of the notes; the other opens a selected card's link on a double click.
 */
import { useEffect } from 'react';
import { isNoteCard } from '../../../common/isNoteCard';
import { followLink } from '../../markdown/links/openLink';
import { useStore } from '../../store/useStore';
import type { DrawingApi } from '../scene/componentScene';
import { refreshNoteCards } from './noteCards';

/** The cards of notes follow their notes, and open them on a double click. */
export function useNoteCards(api: DrawingApi | undefined, container: HTMLElement): void {
  useEffect(() => {
    if (!api) return;
    const refresh = () =>
      refreshNoteCards(api).catch((error) => console.warn('[WhiteboardEditor] 刷新笔记卡片失败:', error));
    void refresh();
    // Other changes of the store are passed over. The returned function ends the subscription with
    // the effect.
    return useStore.subscribe((now, before) => now.notes !== before.notes && refresh());
  }, [api]);

  useEffect(() => {
    if (!api) return;
    const openCard = (event: MouseEvent) => {
      // Double clicks on anything but a canvas, such as a text field, keep their usual effect.
      if (!(event.target instanceof HTMLCanvasElement)) return;
      const { selectedElementIds } = api.getAppState();
      const card = api
        .getSceneElements()
        .find((element) => selectedElementIds[element.id] && isNoteCard(element));
      if (!card) return;
      // The component would start to edit the card's text.
      event.preventDefault();
      event.stopPropagation();
      void followLink(card.link);
    };
    // Listens in the capture phase, to come before handlers deeper in the container.
    container.addEventListener('dblclick', openCard, true);
    return () => container.removeEventListener('dblclick', openCard, true);
  }, [api, container]);
}
