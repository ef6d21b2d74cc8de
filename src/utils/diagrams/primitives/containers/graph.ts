import { drawConnectors } from '../../connectors/drawConnectors';
import type { Point } from '../../elements/types';
import { layoutLayeredGraph } from '../../graph/layoutLayeredGraph';
import { measureCanvasNode, placeCanvasNode } from '../../layout/dispatch';
import { readConnector } from '../../tree/readConnector';
import type { Primitive } from '../../tree/types';

/** Children in layers along the `edges` between them. */
export const graph: Primitive = (node, offered) => {
  const { props, children } = node;
  const members = children.map((child, index) => ({
    child,
    id: child.id ?? `__g${index}`,
    ...measureCanvasNode(child, props.number('nodeMaxW') ?? 200),
  }));
  const edges = props.list('edges').map(readConnector);
  const { pos, width, height, routes } = layoutLayeredGraph(members, edges, {
    direction: props.text('direction'),
    layerGap: props.number('layerGap'),
    nodeGap: props.number('nodeGap'),
  });

  return {
    w: Math.max(width, offered ?? 0),
    h: height,
    place: (frame) => {
      const moved = ({ x, y }: Point) => ({ x: frame.x + x, y: frame.y + y });
      const elements = members.flatMap(({ child, id }) => {
        const { x, y } = moved(pos.get(id) ?? { x: 0, y: 0 });
        return placeCanvasNode(child, x, y);
      });
      const routed = edges.map((edge, index) => ({ ...edge, route: routes[index]?.map(moved) }));
      return drawConnectors(node, routed, elements);
    },
  };
};
