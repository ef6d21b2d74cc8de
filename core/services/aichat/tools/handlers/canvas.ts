/*
 * Reads a whiteboard for the model in a form short enough to work with. The note is found by id or
 * taken from the editor, its stored scene is parsed and cleared of deleted elements, and the rest
 * is measured and cut down to what a patch needs. Expected failures come back as an `error` field
 * and are not thrown.
 */
import { elementBounds } from '../../../../../common/elementBounds';
import { fieldsOf, isRecord } from '../../../../../common/isRecord';
import { findByGivenId, textOf } from '../../../../utils/givenValues';
import { jsonOrNothing } from '../../../../utils/jsonOrNothing';
import type { Tools } from '../types';

/**
 * Limits only the list: count and bounds cover the elements beyond it too, so the model still
 * learns where free space begins.
 */
const MAX_ELEMENTS = 400;
const MAX_TEXT_CHARS = 300;

/** As it is stored: a scene may come from anywhere, so any field may be missing. */
type Element = Readonly<Record<string, unknown>>;

export const canvasTools: Tools = {
  async read_whiteboard(args, { noteDAO, getCurrentNote }) {
    // Absent and empty ids both become an empty text, which means the open note.
    const named = textOf(args.note_id);
    // A given id that finds nothing does not fall back to the open note.
    const note = named ? findByGivenId(noteDAO, named) : await getCurrentNote?.();
    if (!note) return { error: named ? `笔记 ${named} 不存在` : '当前没有打开的画布，请传 note_id' };
    if (note.note_type !== 'whiteboard') return { error: `笔记 ${note.id} 不是画布` };

    const elements = readLiveElements(note.content);
    if (!elements) return { error: '画布数据无法解析' };
    return {
      note_id: note.id,
      title: note.title,
      element_count: elements.length,
      bounds: elements.length > 0 ? measureBounds(elements) : null,
      elements: elements.slice(0, MAX_ELEMENTS).map(compactElement),
      truncated: elements.length > MAX_ELEMENTS ? `只列出前 ${MAX_ELEMENTS} 个元素` : undefined,
    };
  },
};

/** Null for damaged content. */
export function readLiveElements(content: string): Element[] | null {
  // A board without any content counts as empty, not as damaged.
  const scene = jsonOrNothing(content || '{}');
  // Also catches content that is the JSON word `null`, so that it does not pass for an empty
  // board.
  if (scene === null || scene === undefined) return null;
  // A scene without `elements` is empty; one whose `elements` is something other than a list is
  // damaged.
  const elements = fieldsOf(scene).elements ?? [];
  // Entries that are no objects go first, since reading `isDeleted` of null would throw.
  return Array.isArray(elements) ? elements.filter(isRecord).filter((element) => !element.isDeleted) : null;
}

function measureBounds(elements: readonly Element[]) {
  // The first element replaces each of these. For an empty list they would stay infinite, which
  // JSON cannot express, so the caller answers null instead.
  const bounds = { x: Infinity, y: Infinity, right: -Infinity, bottom: -Infinity };
  for (const element of elements) {
    const { x, y, width, height } = elementBounds(element);
    bounds.x = Math.min(bounds.x, Math.round(x));
    bounds.y = Math.min(bounds.y, Math.round(y));
    // Rounds the sum, not its parts: 0.4 + 0.4 gives 1, where parts rounded on their own would
    // give 0.
    bounds.right = Math.max(bounds.right, Math.round(x + width));
    bounds.bottom = Math.max(bounds.bottom, Math.round(y + height));
  }
  return bounds;
}

/** What a patch needs of an element, at a tenth of its stored size. What is undefined is left out. */
function compactElement(element: Element) {
  // Many elements have no `customData`; `fieldsOf` lets them through with `kind` undefined.
  const { kind } = fieldsOf(element.customData);
  return {
    id: element.id,
    type: element.type,
    x: rounded(element.x),
    y: rounded(element.y),
    w: rounded(element.width),
    h: rounded(element.height),
    text: textOf(element.text).slice(0, MAX_TEXT_CHARS) || undefined,
    fontSize: element.fontSize || undefined,
    stroke: visibleColor(element.strokeColor),
    fill: visibleColor(element.backgroundColor),
    containerId: element.containerId || undefined,
    from: fieldsOf(element.startBinding).elementId || undefined,
    to: fieldsOf(element.endBinding).elementId || undefined,
    svg: kind === 'svg-image' || undefined,
    mermaid: kind === 'mermaid-image' || undefined,
  };
}

/**
 * Anything but a number stays as it is, so a missing width remains undefined and drops out of the
 * answer.
 */
function rounded(value: unknown): unknown {
  return typeof value === 'number' ? Math.round(value) : value;
}

/**
 * A missing or transparent colour is left out, so the model can take an absent `fill` as no fill.
 */
function visibleColor(color: unknown): unknown {
  return color && color !== 'transparent' ? color : undefined;
}
