import Box from '@mui/material/Box';
import { memo, type SyntheticEvent, useRef } from 'react';
import { cutText, inOneLine } from '../../../../common/cutText';
import { CheckIcon } from '../../../icons/actionIcons';
import { keepEvents } from '../../../utils/dom/keepEvents';
import { SECOND_CLICK_MS } from '../../../utils/todos/secondClick';
import type { NoteItem, TimelineItem, TodoItem } from '../model/timelineItem';
import { clockTime } from '../model/timelineTimes';
import { useBubbleHost } from './BubbleHost';
import { DrawingPreview, LinkChips, Pictures, Recordings } from './ItemMedia';

/**
 * These limits hold for bubbles only; the details show everything. References to other items are
 * not limited.
 */
const MAX_BUBBLE_AUDIOS = 2;
const MAX_BUBBLE_FILES = 2;
const MAX_BUBBLE_IMAGES = 4;

interface TimelineBubbleProps {
  readonly item: TimelineItem;
  /** Its details are shown. */
  readonly isOpen: boolean;
}

/**
 * `memo` skips the redraw while `item` is the same object, so a changed item has to arrive as a
 * new one.
 */
export const TimelineBubble = memo(function TimelineBubble({ item, isOpen }: TimelineBubbleProps) {
  const { actions, layers } = useBubbleHost();
  // `currentTarget` is the bubble even when something inside it was clicked, so the details are
  // anchored to the whole bubble.
  const showDetail = ({ currentTarget }: SyntheticEvent) =>
    isOpen || layers.openDetail({ item, anchor: currentTarget });
  return (
    <Box
      component="article"
      className="item"
      tabIndex={0}
      data-timeline-bubble={item.id}
      data-open={isOpen}
      onClick={showDetail}
      onKeyDown={(event) => event.key === 'Enter' && showDetail(event)}
      onDoubleClick={() => {
        // The clicks that make up the double click have already opened the details.
        layers.closeDetail();
        actions.open(item);
      }}
      onContextMenu={(event) => {
        event.preventDefault();
        // The bubble goes along as the anchor, because menu entries can open the details or an
        // editor from it.
        layers.openMenu({ item, anchor: event.currentTarget }, event);
      }}
    >
      {item.type === 'todo' ? (
        <TodoHead item={item} />
      ) : (
        item.title && <div className="item-title">{inOneLine(item.title)}</div>
      )}
      {item.body && <div className="item-body">{cutText(item.body, 1000)}</div>}
      {item.type !== 'todo' && <BubbleMedia item={item} />}
      <div className="item-foot item-caption">
        <time>{clockTime(item.time)}</time>
        {item.type !== 'todo' && item.pinned && <span>置顶</span>}
        {[...new Set(item.tags.slice(0, 2))].map((tag) => (
          <span key={tag}>#{inOneLine(tag)}</span>
        ))}
      </div>
    </Box>
  );
});

function TodoHead({ item }: { readonly item: TodoItem }) {
  const { actions } = useBubbleHost();
  // Minus infinity lets the first click through at any time. A ref suits this, since the next
  // click has to see the new value at once and nothing is redrawn for it.
  const tickedAt = useRef(Number.NEGATIVE_INFINITY);
  const tick = () => {
    // The second click would reopen the todo.
    if (performance.now() - tickedAt.current < SECOND_CLICK_MS) return;
    // Set only for clicks that count, so a burst of clicks blocks no longer than `SECOND_CLICK_MS`
    // after the last accepted one.
    tickedAt.current = performance.now();
    void actions.toggleComplete(item);
  };
  return (
    <div className="item-head">
      <button
        {...keepEvents}
        type="button"
        className="item-check"
        aria-label="切换完成状态"
        aria-pressed={item.done}
        onClick={(event) => {
          // This handler replaces any `onClick` from `keepEvents`, so it stops the click itself;
          // the bubble would otherwise open its details.
          event.stopPropagation();
          tick();
        }}
      >
        {item.done && <CheckIcon fontSize="inherit" />}
      </button>
      <span className="item-title" data-done={item.done}>
        {inOneLine(item.title)}
      </span>
    </div>
  );
}

function BubbleMedia({ item }: { readonly item: NoteItem }) {
  const { audios, files, images, references } = item;
  return (
    <>
      {item.type === 'whiteboard' && <DrawingPreview item={item} />}
      <Recordings references={audios.slice(0, MAX_BUBBLE_AUDIOS)} />
      {tellRest(audios.length - MAX_BUBBLE_AUDIOS, '段录音')}
      <LinkChips links={[...files.slice(0, MAX_BUBBLE_FILES), ...references]} />
      {tellRest(files.length - MAX_BUBBLE_FILES, '个附件')}
      <Pictures references={images.slice(0, MAX_BUBBLE_IMAGES)} />
      {tellRest(images.length - MAX_BUBBLE_IMAGES, '张图片')}
    </>
  );
}

/**
 * Six pictures with a limit of 4 give 2 and the caption 还有 2 张图片. Three give -1, and React draws
 * the resulting `false` as nothing.
 */
function tellRest(count: number, what: string) {
  return count > 0 && <div className="item-caption">{`还有 ${count} ${what}`}</div>;
}
