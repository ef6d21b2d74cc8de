/*
 * Finds a new path for the named arrows between their bound boxes and writes it back into the
 * scene in place, together with the new position of their labels. An arrow without two bound
 * shapes throws.
 */
import { elementBounds } from '../../../../common/elementBounds';
import { boxOf } from '../connectors/boxes';
import { placeEdgeLabel } from '../connectors/placeEdgeLabel';
import { routeConnector } from '../connectors/routeConnector';
import { alongRoute } from './followChanges';
import { boundId, findShape, isShapeType, revise, type Scene } from './sceneElements';

/** Leads each of these arrows around the boxes of the scene, and takes its label along. */
export function rerouteArrows(scene: Scene, ids: ReadonlySet<unknown>): void {
  // Taken once for all arrows: the loop changes only arrows and labels, so the obstacles stay true
  // throughout.
  const elements = [...scene.values()];
  const obstacles = elements.filter(({ type }) => isShapeType(type)).map(boxOf);
  for (const id of ids) {
    const arrow = scene.get(id);
    if (arrow?.type !== 'arrow') throw new Error(`不能重排未知连线：${id}`);
    const from = findShape(scene, boundId(arrow.startBinding));
    const to = findShape(scene, boundId(arrow.endBinding));
    if (!from || !to) throw new Error('重排连线需要有效的起止节点绑定');

    const route = routeConnector(boxOf(from), boxOf(to), { obstacles });
    scene.set(id, revise(arrow, alongRoute(route)));
    // An arrow may have no label or several; each is placed on the new route by its own size.
    for (const label of elements.filter(({ type, containerId }) => type === 'text' && containerId === id)) {
      scene.set(label.id, revise(label, placeEdgeLabel(route, elementBounds(label), obstacles)));
    }
  }
}
