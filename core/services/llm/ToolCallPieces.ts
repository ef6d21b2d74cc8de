import { randomBytes } from 'node:crypto';
import { isRecord } from '../../../common/isRecord';
import type { ToolArguments } from '../../../common/types/ai/conversation';
import { isTooDeep } from '../../utils/isTooDeep';
import { ObjectEnd } from './ObjectEnd';
import type { ToolCallBlock } from './types';

/** Any part may be missing or empty. */
export interface ToolCallPiece {
  readonly id?: string;
  readonly index?: number;
  readonly name?: string;
  /** The next characters of the arguments. */
  readonly json?: string;
  /** The arguments in case no characters follow. */
  readonly given?: ToolArguments;
}

interface OpenCall {
  id: string;
  name: string;
  json: string;
  readonly end: ObjectEnd;
  readonly index?: number;
  readonly given?: ToolArguments;
}

/** Puts the tool calls of one reply together. */
export class ToolCallPieces {
  private readonly calls: OpenCall[] = [];

  /** Answers the tool's name when it has become known with this piece. */
  add(piece: ToolCallPiece): string | undefined {
    const call = this.find(piece) ?? this.begin(piece);
    // An id that another call has can't answer this one.
    if (!this.calls.some(({ id }) => id === piece.id)) call.id ||= piece.id ?? '';
    call.json += piece.json ?? '';
    call.end.read(piece.json ?? '');
    if (call.name || !piece.name) return undefined;
    call.name = piece.name;
    return call.name;
  }

  /** A call needs an id and a name to be answered, if only with a refusal. */
  toBlocks(): ToolCallBlock[] {
    return this.calls
      .filter(({ name, json }) => name || json)
      .map(({ id, name, json, given = {} }) => {
        const args = json.trim() ? parseArguments(json) : given;
        return {
          type: 'toolCall',
          id: id || randomBytes(5).toString('hex').slice(1),
          name: name || 'unknown',
          ...(args && !isTooDeep(args) ? { arguments: args } : { arguments: {}, malformed: true }),
        };
      });
  }

  private find(piece: ToolCallPiece): OpenCall | undefined {
    const call = this.findByPlace(piece);
    // Some endpoints tell calls apart by nothing else. A name that is only repeated comes before the end of its call.
    const isNext = piece.given ? !piece.id : Boolean(piece.json?.trim()) && call?.end.isReached;
    return piece.name && call?.name && isNext ? undefined : call;
  }

  private findByPlace({ id, index, name }: ToolCallPiece): OpenCall | undefined {
    const last = this.calls.at(-1);
    const byId = id ? this.calls.find((call) => call.id === id) : undefined;
    if (index === undefined) {
      if (id) return byId;
      return !name || (name === last?.name && !last.end.isReached) ? last : undefined;
    }

    const byIndex = this.calls.findLast((call) => call.index === index);
    // Some give all calls the same id, or the same index: a name is then the sign of a new call.
    if (!byId) return id && name && byIndex?.id ? undefined : byIndex;
    if (byId.index === undefined || byId.index === index) return byId;
    return byIndex && !byIndex.id ? byIndex : name ? undefined : byId;
  }

  private begin({ index, given }: ToolCallPiece): OpenCall {
    const call = { id: '', name: '', json: '', end: new ObjectEnd(), index, given };
    this.calls.push(call);
    return call;
  }
}

/** Arguments that were cut off are never repaired: half a text would be written over the whole. */
function parseArguments(json: string): ToolArguments | null {
  try {
    const value: unknown = JSON.parse(json) ?? {};
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}
