/*
 * Lays out the home page's cards in the order the store keeps, and joins each with its menu, drag
 * handlers and edit actions. An id that parses as a widget card is drawn as a widget instance, any
 * other as a built-in card. Removing and widening go to the store, whose change draws the grid
 * anew. While the page is edited, a slot for dropping at the end follows the cards.
 */
import Box from '@mui/material/Box';
import { isHomeCardId } from '../../../common/types/widgets/desktopCard';
import { OpenWindowIcon } from '../../icons/controlIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { parseWidgetCardId, useHomeStore } from '../../store/home';
import { pinHomeCardToDesktop, pinWidgetToDesktop } from '../../store/widgets/widgetActions';
import { BuiltInCard, type BuiltInCardProps } from '../BuiltInCard';
import { HomeCardMenuContext } from '../card/cardContexts';
import { GRID } from './gridLayout';
import { HomeCardFrame } from './HomeCardFrame';
import { HomeWidgetCard } from './HomeWidgetCard';
import { useCardDrag } from './useCardDrag';

/** The cards in the user's order, each in the first place where it fits. */
export function CardGrid({ data, onOpenTarget }: Omit<BuiltInCardProps, 'id'>) {
  const { cards, wide, editing, removeCard, toggleWide } = useHomeStore();
  const dragOf = useCardDrag();

  const drawCard = (id: string) => {
    const instanceId = parseWidgetCardId(id);
    const remove = () => removeCard(id);
    // One action serves both the menu and the edit bar. It is undefined for an id that can't be
    // pinned, and the edit bar then leaves its button out.
    const pin = pinAction(id, instanceId);
    const items = [
      { label: '固定到桌面', icon: <OpenWindowIcon fontSize="small" />, onClick: pin },
      { divider: true },
      { label: '从首页移除', icon: <TrashIcon fontSize="small" />, danger: true, onClick: remove },
    ];
    return (
      <HomeCardFrame
        key={id}
        {...dragOf(id)}
        wide={wide[id]}
        editing={editing}
        onRemove={remove}
        onToggleWide={() => toggleWide(id)}
        onPinToDesktop={pin}
      >
        <HomeCardMenuContext value={editing ? null : { items }}>
          {instanceId === null ? (
            <BuiltInCard id={id} data={data} onOpenTarget={onOpenTarget} />
          ) : (
            <HomeWidgetCard instanceId={instanceId} />
          )}
        </HomeCardMenuContext>
      </HomeCardFrame>
    );
  };

  return (
    <Box sx={[gridSx, editing && { marginTop: '8px' }]}>
      {cards.map(drawCard)}
      {editing && <EndSlot {...dragOf(null)} />}
    </Box>
  );
}

/**
 * A widget is pinned by its instance, a built-in card by its id, and that only if `isHomeCardId`
 * accepts it.
 */
function pinAction(id: string, instanceId: string | null): (() => void) | undefined {
  if (instanceId !== null) return () => pinWidgetToDesktop(instanceId, { size: 'compact' });
  return isHomeCardId(id) ? () => pinHomeCardToDesktop(id) : undefined;
}

/**
 * Takes drops but can't be dragged itself. Its handlers come from `dragOf(null)`, as there is no
 * card id to name.
 */
function EndSlot({ onDragOver, onDrop }: { readonly onDragOver: () => void; readonly onDrop: () => void }) {
  return (
    <Box
      onDragOver={(event) => {
        // Browsers refuse a drop on an element unless its `dragover` is cancelled; without this,
        // `onDrop` would not run.
        event.preventDefault();
        onDragOver();
      }}
      onDrop={(event) => {
        event.preventDefault();
        onDrop();
      }}
      sx={endSlotSx}
    >
      拖到这里放到最后
    </Box>
  );
}

/**
 * The inner `min` keeps a column from overflowing a page narrower than `GRID.minColumn`. Rows are
 * fine steps of `GRID.rowUnit`, of which a card spans as many as its height needs.
 */
const gridSx = {
  display: 'grid',
  gridTemplateColumns: `repeat(auto-fill, minmax(min(${GRID.minColumn}px, 100%), 1fr))`,
  gridAutoRows: `${GRID.rowUnit}px`,
  gridAutoFlow: 'row dense',
  columnGap: `${GRID.gap}px`,
} as const;

/**
 * Spans all columns, so no card can stand beside it.
 */
const endSlotSx = {
  gridColumn: '1 / -1',
  gridRowEnd: 'span 20',
  display: 'grid',
  placeItems: 'center',
  height: '64px',
  border: '1.5px dashed',
  borderColor: 'divider',
  borderRadius: '14px',
  fontSize: '13px',
  color: 'text.secondary',
} as const;
