/*
 * Lays out measured children in layers and draws the connectors between them. Positions and routes
 * are relative to the graph until `place` moves both by the frame's corner. The children are
 * placed first, because the connectors are drawn with their elements at hand.
 */
import { drawConnectors } from '../../connectors/drawConnectors';
import { edgeLabelSize } from '../../connectors/drawEdgeLabel';
import type { Point } from '../../elements/types';
import { LAYER_GAP, layoutLayeredGraph } from '../../graph/layoutLayeredGraph';
import { measureCanvasNode, placeCanvasNode } from '../../layout/dispatch';
import { largest } from '../../lists';
import { readConnector } from '../../tree/readConnector';
import type { CanvasConnector, Primitive } from '../../tree/types';

/** On each side of a label, for the arrow's head and a bit of its line. */
const LABEL_MARGIN = 20;

/** Children in layers along the `edges` between them. */
export const graph: Primitive = (node, offered) => {
  const { props, children } = node;
  // A child without an id gets one from its position, so that its place can still be looked up in
  // `pos`.
  const members = children.map((child, index) => ({
    child,
    id: child.id ?? `__g${index}`,
    ...measureCanvasNode(child, props.number('nodeMaxW') ?? 200),
  }));
  const edges = props.list('edges').map(readConnector);
  const direction = props.text('direction');
  const { pos, width, height, routes } = layoutLayeredGraph(members, edges, {
    direction,
    layerGap: props.number('layerGap') ?? (direction === 'LR' ? gapForLabels(edges) : undefined),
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
      // Routes match the edges by position, so both lists must keep their order.
      const routed = edges.map((edge, index) => ({ ...edge, route: routes[index]?.map(moved) }));
      return drawConnectors(node, routed, elements);
    },
  };
};

/** From left to right a label lies lengthwise between two layers. */
function gapForLabels(edges: readonly CanvasConnector[]): number {
  const widths = edges.map(({ label }) => (label ? edgeLabelSize(label).width : 0));
  // The widest label sets the gap for all layers: a width of 120 asks for 120 + 2 * 20 = 160.
  return Math.max(LAYER_GAP, largest(widths) + 2 * LABEL_MARGIN);
}
