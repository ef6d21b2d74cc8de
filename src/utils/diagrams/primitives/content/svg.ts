import type { ImageElement, ImageFiles } from '../../elements/types';
import { atMost } from '../../layout/shapes';
import type { Props } from '../../tree/Props';
import type { Primitive } from '../../tree/types';

interface PreparedSvg {
  readonly element: ImageElement;
  readonly files: ImageFiles;
}

/** Beside the nodes, not in them: a described canvas must not be able to bring its own picture. */
const prepared = new WeakMap<Props['values'], PreparedSvg>();

export function attachPreparedSvg(props: Props, picture: PreparedSvg): void {
  prepared.set(props.values, picture);
}

export function findPreparedSvg(props: Props): PreparedSvg | undefined {
  return prepared.get(props.values);
}

export const svg: Primitive = ({ props }, offered) => {
  const element = findPreparedSvg(props)?.element;
  // Only the `layout` of a document can name this type without being prepared.
  if (!element) throw new Error('不支持的画布节点：svg');
  const w = atMost(element.width, offered);
  return {
    w,
    h: Math.max(24, Math.round((w * element.height) / element.width)),
    place: (frame) => [{ ...element, ...frame, width: Math.min(frame.width, w) }],
  };
};
