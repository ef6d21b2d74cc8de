const SLOT = 36;
/** Save status, divider, title, and the space between them. */
const RESERVED = 32 + 9 + 140 + 16;

interface HeaderSpace {
  /** Between the edges of the header. */
  readonly width: number;
  readonly tagsWidth: number;
  /** Of the switch between text and whiteboard. */
  readonly switchWidth?: number;
  readonly actionCount: number;
}

/** How many actions find room beside the title. The others fold into a menu, whose button takes a slot too. */
export function visibleActionCount({ width, tagsWidth, switchWidth = 0, actionCount }: HeaderSpace): number {
  const slots = Math.floor((width - RESERVED - tagsWidth - switchWidth) / SLOT) - 1;
  return Math.max(0, Math.min(slots, actionCount));
}
