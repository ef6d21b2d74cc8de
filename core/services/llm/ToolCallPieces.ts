import { randomBytes } from 'node:crypto';
import { isRecord } from '../../../common/isRecord';
import type { ToolArguments } from '../../../common/types/ai/conversation';
import type { ToolCallBlock } from './types';

/** Far more than a canvas needs. Much deeper, a conversation could be stored but never sent to a window again. */
const MAX_DEPTH = 100;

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
  readonly index?: number;
  readonly given?: ToolArguments;
}

/** Puts the tool calls of one reply together. */
export class ToolCallPieces {
  private readonly calls: OpenCall[] = [];

  /** Answers the tool's name when it has become known with this piece. */
  add(piece: ToolCallPiece): string | undefined {
    const call = this.find(piece) ?? this.begin(piece);
    call.id ||= piece.id ?? '';
    call.json += piece.json ?? '';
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
          id: id || `call_${randomBytes(12).toString('hex')}`,
          name: name || 'unknown',
          ...(args && !isDeeperThan(MAX_DEPTH, args)
            ? { arguments: args }
            : { arguments: {}, malformed: true }),
        };
      });
  }

  private find({ id, index, name }: ToolCallPiece): OpenCall | undefined {
    const byId = id ? this.calls.find((call) => call.id === id) : undefined;
    if (byId) return byId;
    if (index === undefined) return id || name ? undefined : this.calls.at(-1);

    // Some endpoints give all calls the same index: a new id with a name is a new call.
    const byIndex = this.calls.findLast((call) => call.index === index);
    return id && name && byIndex?.id ? undefined : byIndex;
  }

  private begin({ index, given }: ToolCallPiece): OpenCall {
    const call = { id: '', name: '', json: '', index, given };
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

function isDeeperThan(levels: number, value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((inner) => isDeeperThan(levels - 1, inner));
}
