import { isDeepStrictEqual } from 'node:util';
import { isNoteCard } from '../../../common/isNoteCard';
import { fieldsOf, isRecord } from '../../../common/isRecord';
import { joinFields, joinLists } from '../../utils/joining/joinFields';
import { joinTexts } from '../../utils/joining/joinTexts';
import { mapStates, type States } from '../../utils/joining/states';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { byId, keepBound } from './keepBound';
import { leaveDeleted } from './leaveDeleted';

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
  const others = byId(joinShapes({ base, earlier: later, later: earlier }));
  const joined = joinShapes(scenes);
  const cards = findCards(joined);
  return joined.some(
    (shape) => !isDeepStrictEqual(readDrawn(shape, cards), readDrawn(others.get(idOf(shape)), cards)),
  );
}

function joinShapes(scenes: States<Fields>): unknown[] {
  const lists = mapStates(scenes, ({ elements }) => asList(elements));
  const cards = findCards([...lists.earlier, ...lists.later]);
  const joined = joinLists(lists, idOf, (states) =>
    isRecord(states.later) ? joinShape(mapStates(states, fieldsOf), cards) : states.later,
  );
  const left = findCards(joined);
  // The words on a card have changed by themselves, which is no reason to keep them when the card is deleted.
  const isLeft = (holder: unknown) => !cards.has(holder) || left.has(holder);
  const shapes = mapStates(lists, byId);
  return keepBound(
    leaveDeleted(
      joined.filter((shape) => isLeft(fieldsOf(shape).containerId)),
      shapes,
      (one, other) => isDeepStrictEqual(readDrawn(one, cards), readDrawn(other, cards)),
    ),
    shapes,
  );
}

function findCards(elements: readonly unknown[]): ReadonlySet<unknown> {
  return new Set(elements.filter(isNoteCard).map(idOf));
}

/** Half of this from each side would be a shape that nobody has drawn, or one that stands outside its frame. */
const PLACE = ['x', 'y', 'angle', 'points', 'startBinding', 'endBinding', 'frameId'];
const OUTLINE = [...PLACE, 'width', 'height'];
const WORDS = { text: joinTexts, originalText: joinTexts } as Readonly<
  Record<string, (states: States<unknown>) => unknown>
>;

function joinShape(states: States<Fields>, cards: ReadonlySet<unknown>): Fields {
  const { outline, ...joined } = joinFields<Fields>(mapStates(states, withOutline), {
    ...(!cards.has(states.later.containerId) && WORDS),
    boundElements: (lists) => joinLists(mapStates(lists, asList), idOf),
  });
  const { earlier, later } = states;
  // The drawing component takes the higher version for the later state.
  const version = Math.max(Number(earlier.version) || 0, Number(later.version) || 0) + 1;
  return { ...joined, ...fieldsOf(outline), ...measureWords(joined, states), version };
}

/** A text is as large as its words, wherever somebody has moved it. */
function withOutline(shape: Fields): Fields {
  const names = typeof shape.text === 'string' ? PLACE : OUTLINE;
  const [inside, outside] = [true, false].map((isInside) =>
    Object.fromEntries(Object.entries(shape).filter(([name]) => names.includes(name) === isInside)),
  );
  return { ...outside, outline: inside };
}

/** The component breaks and measures words only when they are typed, and would cut off what stands beyond. */
function measureWords(joined: Fields, states: States<Fields>): Fields {
  const { text } = joined;
  if (typeof text !== 'string' || states.earlier.text === states.later.text) return {};
  const { earlier, later } = mapStates(states, (side) => withLetters(side, joined.fontSize));
  const words = wordsOf(joined);
  const sides = [later, earlier].filter((side) => wordsOf(side) === words);
  const written = sides.find((side) => side.text === text) ?? sides[0];
  if (written) return { text: written.text, width: written.width, height: written.height };

  const width = Math.max(Number(earlier.width), Number(later.width));
  const isBroken = [earlier, later].some((side) => side.text !== wordsOf(side));
  const broken = isBroken ? breakLines(String(words), width / Number(later.fontSize)) : String(words);
  const countLines = (lines: unknown) => String(lines).split('\n').length;
  const height = (Number(later.height) / countLines(later.text)) * countLines(broken);
  return { text: broken, height, width };
}

/** As large as with letters of this size. */
function withLetters(side: Fields, fontSize: unknown): Fields {
  const growth = Number(fontSize) / Number(side.fontSize);
  if (!Number.isFinite(growth) || growth === 1) return side;
  return { ...side, fontSize, width: Number(side.width) * growth, height: Number(side.height) * growth };
}

/** As written. The component keeps that beside the text with the line breaks for which there was no room. */
function wordsOf({ originalText, text }: Fields): unknown {
  return originalText ?? text;
}

/** A Chinese character is as wide as the font is high, and no other letter is wider. */
function breakLines(words: string, room: number): string {
  return words.replace(new RegExp(`.{${Math.max(1, Math.floor(room))}}(?=.)`, 'gu'), '$&\n');
}

/** What somebody has made of a shape. All else can change when nobody has touched it. */
function readDrawn(shape: unknown, cards: ReadonlySet<unknown>): Fields {
  const fields = fieldsOf(shape);
  const { version, versionNonce, updated, index, boundElements, text, originalText, ...drawn } = fields;
  const words = cards.has(drawn.containerId) ? undefined : wordsOf(fields);
  const looks = Object.entries(drawn).filter(([name]) => !OUTLINE.includes(name));
  return { ...Object.fromEntries(looks), words };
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
