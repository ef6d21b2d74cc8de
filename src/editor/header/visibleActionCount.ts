const SLOT = 36;
/** Save status, divider, title, and the space between them. */
const RESERVED = 32 + 9 + 140 + 16;

interface HeaderSpace {
  /** Between the edges of the header. */
  readonly width: number;
  readonly tagsWidth: number;
  readonly actionCount: number;
}

/** How many actions find room beside the title. The others fold into a menu, whose button takes a slot too. */
export function visibleActionCount({ width, tagsWidth, actionCount }: HeaderSpace): number {
  const slots = Math.floor((width - RESERVED - tagsWidth) / SLOT) - 1;
  return Math.max(0, Math.min(slots, actionCount));
}
