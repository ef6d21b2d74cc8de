import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { isRecord } from '../../../common/isRecord';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import { aimArrow } from './aimArrow';
import { makeStepsOfNames, type StepStore } from './stepsOfNames';

type Elements = readonly ExcalidrawElement[];
type ElementsById = ReadonlyMap<string, ExcalidrawElement>;
type Selection = Readonly<Record<string, true>>;

interface View {
  readonly selectedElementIds: Selection;
}

interface Action {
  readonly name: string;
  readonly perform: (elements: Elements, view: View, value: unknown, app: Drawer) => object;
}

/** The component, as far as it arranges shapes and makes steps of what was done. */
interface Drawer {
  readonly state: View;
  readonly scene: { readonly getElementsMapIncludingDeleted: () => ElementsById };
  readonly actionManager: {
    readonly actions: Readonly<Record<string, Action>>;
    readonly registerAction: (action: Action) => void;
  };
  readonly store: StepStore;
}

const taught = new WeakSet<object>();

/** By itself the component takes the words out of grouped shapes, and leaves arrows behind where shapes are arranged or grow. */
export function followShapes(component: DrawingComponent, app: object): void {
  if (!isDrawer(app) || taught.has(app)) return;
  taught.add(app);
  const { store, scene, actionManager } = app;
  const { alignLeft } = actionManager.actions;
  for (const action of Object.values(actionManager.actions)) {
    if (/^(?:align|distribute)/.test(action.name)) actionManager.registerAction(arrangeShapes(action));
  }

  makeStepsOfNames(store);
  const { captureIncrement } = store;
  store.captureIncrement = (...step) => {
    const [before, now] = [store.snapshot.elements, scene.getElementsMapIncludingDeleted()];
    const left = findLeft(before, now);
    for (const shape of left.filter((one) => before.get(one.id)?.height !== one.height)) {
      for (const arrow of findArrows(shape, now)) component.mutateElement(arrow, aimArrow(arrow, now));
    }
    for (const { id } of left) {
      // Aligned alone, a shape stays where it is, and its arrows come to meet it. With its words in the list it could move.
      alignLeft?.perform([], { ...app.state, selectedElementIds: { [id]: true } }, null, app);
    }
    captureIncrement.call(store, ...step);
  };
}

/** What belongs to a chosen shape is not arranged itself, but goes with it. */
function arrangeShapes(action: Action): Action {
  return {
    ...action,
    perform: (elements, view, ...others) => {
      const selectedElementIds = { ...view.selectedElementIds };
      const followers = elements.filter((element) => isFollower(element, view.selectedElementIds));
      for (const { id } of followers) delete selectedElementIds[id];
      return { ...action.perform(elements, { ...view, selectedElementIds }, ...others), appState: view };
    },
  };
}

function isFollower(element: ExcalidrawElement, selected: Selection): boolean {
  const isSelected = (id: string | null | undefined) => typeof id === 'string' && Boolean(selected[id]);
  if (element.type === 'text') return isSelected(element.containerId);
  // A group moves as a whole.
  if (element.type !== 'arrow' || element.groupIds.length > 0) return false;
  return isSelected(element.startBinding?.elementId) || isSelected(element.endBinding?.elementId);
}

/** Shapes that have been moved or made larger since the last step, but not the arrows at them. */
function findLeft(before: ElementsById, now: ElementsById): Elements {
  return [...now.values()].filter((shape) => {
    const was = before.get(shape.id);
    if (!was || shape.isDeleted || was.version === shape.version) return false;
    const places = ['x', 'y', 'width', 'height', 'angle'] as const;
    if (places.every((place) => was[place] === shape[place])) return false;
    return findArrows(shape, now).some(({ id, version }) => version === before.get(id)?.version);
  });
}

function findArrows({ id, boundElements }: ExcalidrawElement, elements: ElementsById) {
  return (boundElements ?? []).flatMap((bound) => {
    const arrow = elements.get(bound.id);
    if (arrow?.type !== 'arrow' || arrow.isDeleted) return [];
    return [arrow.startBinding, arrow.endBinding].some((end) => end?.elementId === id) ? [arrow] : [];
  });
}

function isDrawer(app: object): app is Drawer {
  const { scene, store, actionManager }: Partial<Record<keyof Drawer, unknown>> = app;
  return (
    isRecord(scene) &&
    typeof scene.getElementsMapIncludingDeleted === 'function' &&
    isRecord(store) &&
    typeof store.commit === 'function' &&
    typeof store.captureIncrement === 'function' &&
    isRecord(store.snapshot) &&
    store.snapshot.elements instanceof Map &&
    isRecord(actionManager) &&
    typeof actionManager.registerAction === 'function' &&
    isRecord(actionManager.actions)
  );
}
