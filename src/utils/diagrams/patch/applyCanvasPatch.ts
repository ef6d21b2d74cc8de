import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import type { ImageFileEntry, ImageFiles } from '../elements/types';
import { Props } from '../tree/Props';
import { addElements } from './addElements';
import { followChanges } from './followChanges';
import { rerouteArrows } from './rerouteArrows';
import type { ReadonlyScene, Scene } from './sceneElements';
import { updateElement } from './updateElement';

/** Changes to a whiteboard by element id. The entries are checked as they are applied. */
interface CanvasPatch {
  readonly updates: readonly unknown[];
  readonly remove: readonly unknown[];
  readonly add: readonly unknown[];
  readonly reroute: readonly unknown[];
}

interface PatchedCanvas {
  /** The whole new scene: what was kept, then what was added. */
  readonly elements: readonly WhiteboardElement[];
  /** The pictures of changed SVG sources. */
  readonly files: ImageFiles;
  readonly warnings: readonly string[];
}

/** Applies the patch whole, or throws. The given elements are never changed. */
export function applyCanvasPatch(
  live: readonly WhiteboardElement[],
  patch: unknown,
  allowSvg = true,
): PatchedCanvas {
  const { updates, remove, add, reroute } = readPatch(patch);
  const before = indexScene(live);
  const updated: Scene = new Map();
  const placed = new Set<unknown>();
  const files: Record<string, ImageFileEntry> = {};
  const take = (id: unknown) => {
    const element = before.get(id);
    if (!element) throw new Error(`不能修改未知或未选中的元素：${id}`);
    if (updated.has(id)) throw new Error(`元素修改重复：${id}`);
    return element;
  };

  for (const update of updates.map((entry) => new Props(entry))) {
    const result = updateElement(take(update.get('id')), update, before, allowSvg);
    updated.set(result.element.id, result.element);
    const changes = new Props(update.get('changes'));
    if (changes.has('x') || changes.has('y')) placed.add(result.element.id);
    Object.assign(files, result.files);
  }
  const removed = new Set(remove.map((id) => take(id).id));
  if (updated.size + removed.size + add.length + reroute.length === 0) throw new Error('没有可应用的修改');

  const scene = followChanges(before, updated, removed, placed);
  const newArrows = addElements(scene, add, before.keys());
  rerouteArrows(scene, new Set([...reroute, ...newArrows]));
  if (scene.size === 0) throw new Error('不能通过局部修改删除整张画布');
  return { elements: [...scene.values()], files, warnings: [] };
}

function indexScene(elements: readonly WhiteboardElement[]): ReadonlyScene {
  const scene: Scene = new Map();
  // A scene from elsewhere may lack or repeat an id. Such an element can't be named, but it must stay.
  for (const element of elements)
    scene.set(element.id && !scene.has(element.id) ? element.id : element, element);
  return scene;
}

function readPatch(patch: unknown): CanvasPatch {
  const fields = new Props(patch);
  const areLists = (...keys: string[]) => keys.every((key) => Array.isArray(fields.get(key) ?? []));
  if (!areLists('updates', 'remove')) throw new Error('updates 和 remove 必须为数组');
  if (!areLists('add', 'reroute')) throw new Error('add 和 reroute 必须为数组');
  return {
    updates: fields.list('updates'),
    remove: fields.list('remove'),
    add: fields.list('add'),
    reroute: fields.list('reroute'),
  };
}
