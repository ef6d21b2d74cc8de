/*
 * Turns the model's reply into a few checked operations and carries them out on the memory.
 * Parsing brings every entry into one shape, selection limits how many go on, and the warrant
 * check compares each with the user's own words. Applying comes last and relies on the caller
 * having done these steps, since it asks for no permission itself. It returns a change to report,
 * or null when nothing was written.
 */
import { cutText } from '../../../../common/cutText';
import { isRecord } from '../../../../common/isRecord';
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import type { MemoryChange } from '../../../../common/types/ai/conversation';
import type { MemoryItem } from '../../../../common/types/ai/memory';
import type { Mem0Service } from '../../memory/Mem0Service';
import { safeJsonParse } from '../utils/safeJsonParse';
import { asksToForget, isSensitive } from './wording';

const CONTENT_CHARS = { least: 4, most: 200 } as const;
const LEAST_EVIDENCE_CHARS = 4;
/**
 * Holds for explicit requests; an automatic extraction keeps one operation.
 */
const MOST_AT_ONCE = 10;
const LEAST_CONFIDENCE = 0.9;
/**
 * Given with additions and replacements alike, so both carry the same origin.
 */
const ORIGIN = { source: 'ai_auto', metadata: { source: 'ai_auto' } } as const;

/** What the model wants done to the memory. */
export interface Operation {
  /**
   * Any lower-cased string can stand here; an unknown kind ends as null in applyOperation.
   */
  readonly kind: string;
  /**
   * NaN when the reply has no usable number. NaN equals nothing, so it finds no target.
   */
  readonly id: number;
  readonly content: string;
  /** Null when it names none of those that are written automatically. */
  readonly layer: 'profile' | 'semantic' | null;
  readonly isSure: boolean;
  readonly evidence: string;
}

export type MemoryWriter = Pick<Mem0Service, 'addMemory' | 'supersedeMemory' | 'softDeleteMemory'>;

/** The JSON may stand in fences or between sentences. */
export function parseOperations(reply: string): Operation[] {
  const text = reply.replace(/```(json)?/gi, '');
  // Cuts from the first opening brace to the last closing one, which drops sentences around the
  // JSON.
  const answer = safeJsonParse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
  return isRecord(answer) && Array.isArray(answer.operations) ? answer.operations.map(readOperation) : [];
}

/**
 * Never rejects an entry: one that is no record becomes an operation with an empty kind, and keeps
 * its place in the list.
 */
function readOperation(entry: unknown): Operation {
  const { op, id, content, layer, durable, confidence, evidence } = isRecord(entry) ? entry : {};
  const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
  // A confidence sent as the string "0.95" counts too, whereas durable must be the boolean true.
  const sureness = Number(confidence);
  return {
    kind: trimmed(op).toLowerCase(),
    id: Number(id),
    content: cutText(trimmed(content), CONTENT_CHARS.most),
    layer: layer === 'profile' || layer === 'semantic' ? layer : null,
    isSure: durable === true && Number.isFinite(sureness) && sureness >= LEAST_CONFIDENCE,
    evidence: trimmed(evidence),
  };
}

/** One sentence can name several things to remember, or to forget. Otherwise one must do. */
export function selectOperations(
  operations: readonly Operation[],
  isExplicit: boolean,
): readonly Operation[] {
  const [first, ...others] = operations;
  if (!first) return [];
  // The first entry decides whether deletions may follow. Of add, delete, update the delete is
  // dropped; delete, add, delete stays whole.
  return isExplicit
    ? [first, ...others.filter(({ kind }) => kind !== 'delete' || first.kind === 'delete')].slice(
        0,
        MOST_AT_ONCE,
      )
    : [first];
}

/** What the user has not asked for must stand in the user's own words. */
export function isWarranted(operation: Operation, userText: string, isExplicit: boolean): boolean {
  const { kind, isSure, layer, evidence } = operation;
  // A deletion needs the user's wish to forget, however sure the model is.
  if (kind === 'delete') return isExplicit && asksToForget(userText);
  if (isExplicit) return true;
  // For "我更喜欢简短的回答" the evidence "我更喜欢简短" passes, while "喜欢简短回答" fails because it is not an
  // unbroken piece of the text.
  return isSure && layer !== null && evidence.length >= LEAST_EVIDENCE_CHARS && userText.includes(evidence);
}

/** Null when nothing has changed. The model reaches only memories that it was shown. */
export async function applyOperation(
  operation: Operation,
  shown: readonly MemoryItem[],
  memory: MemoryWriter,
): Promise<MemoryChange | null> {
  const { kind, content } = operation;
  const target = shown.find(({ id }) => id === operation.id);
  // Stands before the content checks, as a deletion may come without content.
  if (kind === 'delete') return target ? remove(target, memory) : null;

  // The model's wording is checked for secrets as well, not only the user's text.
  if (content.length < CONTENT_CHARS.least || isSensitive(content)) return null;
  if (kind === 'add') return add(operation, memory);
  // An update without a shown target is dropped rather than added as new.
  return kind === 'update' && target && target.content !== content ? replace(target, content, memory) : null;
}

async function add({ content, layer: named }: Operation, memory: MemoryWriter): Promise<MemoryChange | null> {
  // The default matters for explicit requests only; automatic operations without a layer were
  // refused by isWarranted.
  const layer = named ?? 'semantic';
  const category = layer === 'profile' ? 'preference' : 'general';
  const added = await memory.addMemory(MEMORY_USER_ID, content, { memoryLayer: layer, category, ...ORIGIN });
  if (!added.success || added.deduplicated) return null;
  const { id, superseded } = added;
  // When the service reports that the new entry superseded an older one, the user is told of an
  // update and not of an addition.
  return superseded
    ? { op: 'update', id, previousId: superseded, content, layer }
    : { op: 'add', id, content, layer };
}

async function replace(
  target: MemoryItem,
  content: string,
  memory: MemoryWriter,
): Promise<MemoryChange | null> {
  const replaced = await memory.supersedeMemory(MEMORY_USER_ID, target.id, content, ORIGIN);
  if (!replaced) return null;
  const { id, previousContent } = replaced;
  // The layer is the target's, whatever layer the model named.
  return { op: 'update', id, previousId: target.id, content, previousContent, layer: target.memory_layer };
}

/**
 * The reported content is the text the service removed, not what the model wrote.
 */
function remove({ id, memory_layer: layer }: MemoryItem, memory: MemoryWriter): MemoryChange | null {
  const removed = memory.softDeleteMemory(id);
  return removed && { op: 'delete', id, content: removed.previousContent, layer };
}
