import { Suspense, useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { getTodoTagSuggestions } from '../../../api/todos';
import { ImageLightbox } from '../../../ui/lightbox/ImageLightbox';
import { ItemContextMenu } from '../../../ui/menus/ItemContextMenu';
import { TagPopover } from '../../../ui/tags/TagPopover';
import { joinTags } from '../../../utils/notes/tags';
import { LazyTodoEditDialog } from '../../dialogs/LazyTodoEditDialog';
import type { TimelineItem } from '../model/timelineItem';
import type { TimelineDayGroup } from '../model/timelineTimes';
import { useBubbleHost } from './BubbleHost';
import { listBubbleMenu } from './bubbleMenu';
import { DetailPopover } from './DetailPopover';

interface OpenLayersProps {
  /** Also those that the filter leaves out. */
  readonly items: readonly TimelineItem[];
  /**
   * The groups in which the menu finds the other items of its day.
   */
  readonly days: readonly TimelineDayGroup[];
}

/** Draws whatever is open over the bubbles. */
export function OpenLayers({ items, days }: OpenLayersProps) {
  const host = useBubbleHost();
  const { actions, layers } = host;
  const { detail, menu, menuPlace, tagEditor, editedTodo, lightboxUrl } = useStore(layers.store);
  useEffect(() => layers.follow(items), [layers, items]);
  // The store holds just the id, so the editor gets the current item and vanishes with it. It is
  // looked up in `items`, not `days`, so the editor survives a tag change that makes the filter
  // drop the item.
  const tagged = tagEditor && items.find(({ id }) => id === tagEditor.itemId);
  // Closing clears `menuPlace` but not `menu`, so the entries remain while the menu closes. An
  // item in none of the shown days gets an empty list of neighbours.
  const entries = useMemo(() => {
    const day = menu && days.find((group) => group.items.some(({ id }) => id === menu.item.id));
    return menu ? listBubbleMenu(menu, day?.items ?? [], host) : [];
  }, [menu, days, host]);

  return (
    <>
      {detail && <DetailPopover detail={detail} />}
      <ItemContextMenu
        anchor={menuPlace}
        items={entries}
        minWidth={196}
        onClose={() => layers.set({ menuPlace: null })}
      />
      {tagged && <TagEditor item={tagged} place={tagEditor.place} />}
      <ImageLightbox
        src={lightboxUrl}
        alt="时间轴图片预览"
        onClose={() => layers.set({ lightboxUrl: null })}
      />
      <Suspense>
        {editedTodo && (
          <LazyTodoEditDialog
            open
            todo={editedTodo}
            onClose={() => layers.set({ editedTodo: null })}
            onUpdated={(todo, options) => {
              // The todo may follow its subtasks after its dialog was closed.
              layers.set((state) => ({
                editedTodo: (state.editedTodo && options?.keepOpen && todo) || null,
              }));
              void actions.refresh();
            }}
          />
        )}
      </Suspense>
    </>
  );
}

function TagEditor({ item, place }: { readonly item: TimelineItem; readonly place: DOMRect }) {
  const { actions, layers } = useBubbleHost();
  // Acts as an element at a fixed place, so the popover stays put even if the bubble is redrawn or
  // removed. 1 is the DOM node type of an element.
  const anchor = useMemo(() => ({ nodeType: 1, getBoundingClientRect: () => place }) as const, [place]);
  const given = joinTags(item.tags);
  // The feed shows a change only a moment later.
  const [known, setKnown] = useState({ given, tags: given });
  // Setting state while rendering is fine here because the condition is false in the next pass. It
  // drops the remembered tags once the feed delivers others.
  if (known.given !== given) setKnown({ given, tags: given });
  const save = (tags: string) => {
    setKnown({ given, tags });
    // `known.tags` is still the value before this save. If tags go from A to B to C before the
    // feed catches up, the second save passes B as the previous value, while the item still says
    // A.
    void actions.saveTags(item, tags, known.tags);
  };
  return (
    <TagPopover
      anchorEl={anchor}
      value={given}
      getSuggestions={item.type === 'todo' ? getTodoTagSuggestions : undefined}
      noteContent={item.raw.content}
      noteId={item.type === 'todo' ? undefined : item.rawId}
      onChange={save}
      onClose={() => layers.set({ tagEditor: null })}
    />
  );
}
