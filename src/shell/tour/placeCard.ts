/**
 * Works out where a card stands from plain numbers, without touching the DOM. It tries both sides
 * of the target, takes the roomier one, and falls back to the centre, without pointing, when the
 * target is missing, out of sight or too hemmed in.
 */
interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Rectangle extends Size {
  readonly left: number;
  readonly top: number;
}

export interface Placement extends Rectangle {
  /** Missing when the card stands in the middle of the window. */
  readonly pointing?: { readonly side: 'left' | 'right'; readonly spotlight: Rectangle };
}

const MARGIN = 16;
/** Between card and target: room for the arrow. */
const GAP = 40;
const HALO = 8;
const WIDTH = { preferred: 360, least: 240 } as const;

/** Beside the target where there is room for it, else in the middle of the window. */
export function placeCard(target: Rectangle | undefined, view: Size, cardHeight = 340): Placement {
  const preferred = Math.min(WIDTH.preferred, view.width - 2 * MARGIN);
  const height = Math.min(cardHeight, view.height - 2 * MARGIN);
  const centred = {
    left: (view.width - preferred) / 2,
    top: (view.height - height) / 2,
    width: preferred,
    height,
  };
  if (!target || !isInView(target, view)) return centred;

  const right = target.left + target.width;
  // Either room can be negative, for a target near that edge; the larger one counts.
  const roomRight = Math.min(preferred, view.width - right - GAP - MARGIN);
  const roomLeft = Math.min(preferred, target.left - GAP - MARGIN);
  const width = Math.max(roomRight, roomLeft);
  if (width < WIDTH.least) return centred;

  const side = roomRight >= roomLeft ? 'right' : 'left';
  // The top is held inside the margins: a target at 750 in a window of 800 gives min(694, 444) =
  // 444 for a card of 340.
  return {
    left: side === 'right' ? right + GAP : target.left - width - GAP,
    top: Math.max(MARGIN, Math.min(target.top - 56, view.height - height - MARGIN)),
    width,
    height,
    pointing: { side, spotlight: grow(target, HALO) },
  };
}

/**
 * An element that isn't rendered measures zero wide and counts as out of sight.
 */
function isInView({ top, width, height }: Rectangle, view: Size): boolean {
  return width > 0 && top + height > 0 && top < view.height;
}

function grow({ left, top, width, height }: Rectangle, by: number): Rectangle {
  return { left: left - by, top: top - by, width: width + 2 * by, height: height + 2 * by };
}
