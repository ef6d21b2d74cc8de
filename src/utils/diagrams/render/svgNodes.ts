/*
 * Turns the svg nodes of a canvas tree into image elements ahead of the layout, and gathers their
 * files. Both passes find the nodes through findSvgProps. The picture attached to a node's props
 * carries the result from one pass to the other, so preparing has to come before collecting.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { clamp } from '../../clamp';
import type { ImageFiles } from '../elements/types';
import { attachPreparedSvg, findPreparedSvg } from '../primitives/content/svg';
import { createSvgImageElement } from '../svg/createSvgImageElement';
import { Props } from '../tree/Props';

const MAX_SIDE = 1200;

/** Cleans the source of each `svg` node and makes its picture, which the layout then only places. */
export function prepareSvgNodes(canvas: unknown, allowSvg: boolean): void {
  const nodes = findSvgProps(canvas);
  if (nodes.length > 0 && !allowSvg) {
    throw new Error(
      '用户已在设置中关闭 AI 绘制 SVG，不能使用 svg 节点；请改用 rect、ellipse、icon 等原生图元',
    );
  }
  // A node comes before its children, so the number in a message follows reading order.
  for (const [index, props] of nodes.entries()) prepareSvg(props, `第 ${index + 1} 个 svg 节点`);
}

export function collectSvgFiles(canvas: unknown): ImageFiles {
  return Object.fromEntries(
    findSvgProps(canvas).flatMap((props) => Object.entries(findPreparedSvg(props)?.files ?? {})),
  );
}

function prepareSvg(props: Props, subject: string): void {
  const source = props.get('source');
  if (typeof source !== 'string' || source.trim() === '') {
    throw new Error(`${subject}缺少 props.source（完整的 <svg>…</svg> 源码）`);
  }
  try {
    // A side that is missing, 0 or not a number takes its default. The rest is clamped: a w of 50
    // gives 120, and 5000 gives 1200.
    const { elements, files } = createSvgImageElement(source, {
      offsetX: 0,
      offsetY: 0,
      source: 'ai',
      maxWidth: clamp(Number(props.get('w')) || 520, 120, MAX_SIDE),
      maxHeight: clamp(Number(props.get('h')) || 420, 80, MAX_SIDE),
    });
    attachPreparedSvg(props, { element: elements[0], files });
  } catch (error) {
    throw new Error(`${subject}无法使用：${errorMessage(error)}`, { cause: error });
  }
}

/** The tree is not checked yet, so anything may stand in it. */
function findSvgProps(described: unknown): Props[] {
  // Props holds no fields for a text or null, so such a child ends the descent.
  const node = new Props(described);
  const below = node.list('children').flatMap(findSvgProps);
  return node.get('type') === 'svg' ? [new Props(node.get('props')), ...below] : below;
}
