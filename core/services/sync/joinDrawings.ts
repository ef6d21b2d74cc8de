import { isDeepStrictEqual } from 'node:util';
import { fieldsOf, isRecord } from '../../../common/isRecord';
import { joinFields, joinLists } from '../../utils/joining/joinFields';
import { joinTexts } from '../../utils/joining/joinTexts';
import { mapStates, type States } from '../../utils/joining/states';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { byId, keepBound } from './keepBound';

type Fields = Readonly<Record<string, unknown>>;

/** Joins two changes of a whiteboard's content shape by shape. Of damaged ones the later counts. */
export function joinDrawings(states: States<string>): string {
  const { base, earlier, later } = states;
  if (earlier === base || earlier === later) return later;
  if (later === base) return earlier;
  const scenes = readScenes(states);
  if (!scenes) return later;
  const joinParts = (parts: States<unknown>) => joinFields(mapStates(parts, fieldsOf));
  const elements = joinShapes(scenes);
  return JSON.stringify({ ...joinFields(scenes, { fileMap: joinParts, appState: joinParts }), elements });
}

/** Whether the order of the two decides what a shape says or looks like. Where it stands is no question to stop somebody for. */
export function changeSameShape(states: States<string>): boolean {
  const scenes = readScenes(states);
  if (!scenes) return true;
  const { base, earlier, later } = scenes;
  const others = new Map(joinShapes({ base, earlier: later, later: earlier }).map((one) => [idOf(one), one]));
  return joinShapes(scenes).some(
    (shape) => !isDeepStrictEqual(withoutStamps(shape), withoutStamps(others.get(idOf(shape)))),
  );
}

function joinShapes(scenes: States<Fields>): unknown[] {
  const lists = mapStates(scenes, ({ elements }) => asList(elements));
  const joined = joinLists(lists, idOf, (states) =>
    isRecord(states.later) ? joinShape(mapStates(states, fieldsOf)) : states.later,
  );
  return keepBound(joined, mapStates(lists, byId));
}

/** Half of this from each side would be a shape that nobody has drawn. */
const OUTLINE = ['x', 'y', 'width', 'height', 'angle', 'points', 'startBinding', 'endBinding'];
const WORDS = { text: joinTexts, originalText: joinTexts } as Readonly<
  Record<string, (states: States<unknown>) => unknown>
>;

function joinShape(states: States<Fields>): Fields {
  const { outline, ...joined } = joinFields<Fields>(mapStates(states, withOutline), {
    ...WORDS,
    boundElements: (lists) => joinLists(mapStates(lists, asList), idOf),
  });
  const { earlier, later } = states;
  // The drawing component takes the higher version for the later state.
  const version = Math.max(Number(earlier.version) || 0, Number(later.version) || 0) + 1;
  return { ...joined, ...fieldsOf(outline), ...measureWords(joined, states), version };
}

function withOutline(shape: Fields): Fields {
  const [inside, outside] = [true, false].map((isInside) =>
    Object.fromEntries(Object.entries(shape).filter(([name]) => OUTLINE.includes(name) === isInside)),
  );
  return { ...outside, outline: inside };
}

/** The component measures words only when they are typed, and would cut off what stands beyond. */
function measureWords({ text }: Fields, { earlier, later }: States<Fields>): Fields {
  if (typeof text !== 'string' || earlier.text === later.text) return {};
  const written = [earlier, later].find((side) => side.text === text);
  if (written) return { width: written.width, height: written.height };
  const countLines = (words: unknown) => String(words).split('\n').length;
  const height = (Number(later.height) / countLines(later.text)) * countLines(text);
  return { height, width: Math.max(Number(earlier.width), Number(later.width)) };
}

/** The component also changes these when nobody has touched the shape. */
function withoutStamps(shape: unknown): unknown {
  if (!isRecord(shape)) return shape;
  const { version, versionNonce, updated, index, boundElements, ...drawn } = shape;
  return Object.fromEntries(Object.entries(drawn).filter(([name]) => !OUTLINE.includes(name)));
}

function readScenes(states: States<string>): States<Fields> | undefined {
  const scenes = mapStates(states, (content) => jsonOrNothing(content || '{}'));
  return isRecord(scenes.earlier) && isRecord(scenes.later) ? mapStates(scenes, fieldsOf) : undefined;
}

function asList(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

function idOf(element: unknown): unknown {
  return isRecord(element) ? element.id : element;
}
