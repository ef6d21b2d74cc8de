/*
 * Turns one entry of `updates` into a new element plus the image files it brings along. Each
 * changed field goes through `checkChange` before a result is built. A single `revise` call then
 * combines the changes, so the version rises by one however many fields differ.
 */
import { isRecord } from '../../../../common/isRecord';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import type { ImageFiles } from '../elements/types';
import { createSvgImageElement } from '../svg/createSvgImageElement';
import type { Props } from '../tree/Props';
import { checkChange } from './checkChange';
import { layOutText } from './layOutText';
import { type ReadonlyScene, revise } from './sceneElements';

const TEXT_LAYOUT_FIELDS = ['text', 'fontSize', 'width'];

interface UpdatedElement {
  readonly element: WhiteboardElement;
  readonly files: ImageFiles;
}

/** The element after one entry of `updates`. The scene is the one before the patch. */
export function updateElement(
  original: WhiteboardElement,
  update: Props,
  scene: ReadonlyScene,
  allowSvg: boolean,
): UpdatedElement {
  const changes = update.get('changes') ?? {};
  if (!isRecord(changes)) throw new Error(`不支持修改字段：${JSON.stringify(changes)}`);
  for (const [field, value] of Object.entries(changes)) checkChange(original, field, value);

  const picture = update.has('svgSource')
    ? redrawSvg(original, update.get('svgSource'), allowSvg)
    : undefined;
  // A field counts as soon as its key is present, whatever its value. Elements of other types skip
  // the layout even when `width` changes.
  const needsLayout = original.type === 'text' && TEXT_LAYOUT_FIELDS.some((field) => field in changes);
  // Later spreads win, so the order matters: a laid out size or text replaces the raw one from
  // `changes`, and redrawn picture data replaces a `customData` given there.
  const element = revise(original, {
    ...changes,
    ...('type' in changes && { roundness: null }),
    ...picture?.changes,
    ...(needsLayout && layOutText(original, changes, scene)),
  });
  return { element, files: picture?.files ?? {} };
}

function redrawSvg({ customData }: WhiteboardElement, source: unknown, allowSvg: boolean) {
  if (!allowSvg) throw new Error('设置中已关闭 AI 绘制 SVG，不能修改 SVG 源码');
  if (!isRecord(customData) || !customData.svgSource || typeof source !== 'string') {
    throw new Error('只能对已有 SVG 元素修改源码');
  }
  const { elements, files } = createSvgImageElement(source, { source: 'ai-edit' });
  const [drawn] = elements;
  // Old `customData` keys survive unless the new drawing sets the same key.
  return { changes: { fileId: drawn.fileId, customData: { ...customData, ...drawn.customData } }, files };
}
