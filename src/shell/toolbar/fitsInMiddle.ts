interface ToolbarWidths {
  /** Of the toolbar, without its padding. */
  readonly inner: number;
  readonly left: number;
  readonly center: number;
  /** With the space beside each of its groups. 0 when there are none. */
  readonly right: number;
}

const GAP = 12;

/** Whether a group that stands in the exact middle of the toolbar keeps clear of what lies on both sides. */
export function fitsInMiddle({ inner, left, center, right }: ToolbarWidths): boolean {
  const side = (inner - center) / 2;
  return side >= left + GAP && side >= right;
}
