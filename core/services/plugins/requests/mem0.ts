/*
 * Gives plugins access to the memory service: adding, searching, listing, changing and clearing
 * memories. Payloads are untyped, so required fields pass through `requiring` or `userOf`, which
 * throw, while optional ones go through the option readers, which copy only fields they know.
 * Permissions are set on the actions, split into reading and writing, and `isAvailable` needs
 * none.
 */
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type {
  MemoryListOptions,
  MemorySearchOptions,
  NewMemoryOptions,
} from '../../../../common/types/ai/memory';
import type { Caller, Fields, Scope } from './types';
import { givenBoolean, givenText, numberOf, oneOf, required, requiredText, textsOf } from './values';

/**
 * The accepted layers, used both for the type and for the check at run time.
 */
const LAYERS = ['profile', 'semantic', 'episodic', 'artifact'] as const;

const memoryOf = ({ services }: Caller) => required(services.mem0Service, 'Mem0 服务不可用');

export const mem0: Scope = {
  // Only a throw matters here; the returned value is ignored. `isAvailable` is let through because
  // it has to answer even when the service is missing.
  checkService: (caller, action) => action === 'isAvailable' || memoryOf(caller),
  unknownAction: '未知的 Mem0 RPC 动作',
  actions: {
    add: {
      permission: 'mem0:write',
      run: (payload, caller) => {
        // Nothing is checked yet at this point: each field is tested when `field` is called with
        // its name.
        const field = requiring(payload, 'userId', 'content');
        return memoryOf(caller).addMemory(
          field('userId'),
          field('content'),
          readNewOptions(fieldsOf(payload.options)),
        );
      },
    },
    search: {
      permission: 'mem0:read',
      run: async (payload, caller) => {
        const field = requiring(payload, 'userId', 'query');
        const options = readSearchOptions(fieldsOf(payload.options));
        return { memories: await memoryOf(caller).searchMemories(field('userId'), field('query'), options) };
      },
    },
    get: {
      permission: 'mem0:read',
      run: async (payload, caller) => ({
        memories: await memoryOf(caller).getMemories(
          userOf(payload),
          readListOptions(fieldsOf(payload.options)),
        ),
      }),
    },
    update: {
      permission: 'mem0:write',
      run: (payload, caller) => {
        const field = requiring(payload, 'memoryId', 'content');
        const options = readNewOptions(fieldsOf(payload.options));
        // The id is read as a required text and then converted, so `12` in quotes reaches the
        // service as the number 12.
        return memoryOf(caller).updateMemory(Number(field('memoryId')), field('content'), options);
      },
    },
    delete: {
      permission: 'mem0:write',
      run: async ({ memoryId }, caller) => ({
        deleted: await memoryOf(caller).deleteMemory(Number(requiredText(memoryId, 'memoryId 是必需的'))),
      }),
    },
    clear: {
      permission: 'mem0:write',
      run: async (payload, caller) => ({ count: await memoryOf(caller).clearUserMemories(userOf(payload)) }),
    },
    stats: { permission: 'mem0:read', run: (payload, caller) => memoryOf(caller).getStats(userOf(payload)) },
    isAvailable: {
      // A missing service is reported as false instead of an error.
      run: (_payload, { services }) => ({ available: services.mem0Service?.isAvailable() ?? false }),
    },
  },
};

/** A reader of fields that names all of them when one is missing. */
function requiring<Name extends string>(payload: Fields, ...names: Name[]): (name: Name) => string {
  // A search without `query` fails with `userId 和 query 是必需的`, even if `userId` was given.
  return (name) => requiredText(payload[name], `${names.join(' 和 ')} 是必需的`);
}

function userOf({ userId }: Fields): string {
  return requiredText(userId, 'userId 是必需的');
}

/**
 * Metadata is passed on only if it is a record. A layer outside `LAYERS` becomes undefined, as if
 * it had not been given.
 */
function readNewOptions(options: Fields): NewMemoryOptions {
  return {
    category: givenText(options.category),
    memoryLayer: oneOf(options.memoryLayer, LAYERS),
    source: givenText(options.source),
    metadata: isRecord(options.metadata) ? options.metadata : undefined,
    memoryType: givenText(options.memoryType),
    sourceKey: givenText(options.sourceKey),
  };
}

/**
 * Unknown layers are dropped one by one, so `semantic` and `x` leave just `semantic`. If no list
 * was given, `layers` stays undefined, which differs from an empty list.
 */
function readSearchOptions(options: Fields): MemorySearchOptions {
  return {
    limit: numberOf(options.limit),
    category: givenText(options.category),
    layers: textsOf(options.layers)?.flatMap((layer) => oneOf(layer, LAYERS) ?? []),
    threshold: numberOf(options.threshold),
    minScore: numberOf(options.minScore),
    maxTokens: numberOf(options.maxTokens),
    touch: givenBoolean(options.touch),
  };
}

/**
 * Listing takes a single `layer`, where a search takes several in `layers`.
 */
function readListOptions({ limit, offset, category, layer }: Fields): MemoryListOptions {
  return {
    limit: numberOf(limit),
    offset: numberOf(offset),
    category: givenText(category),
    layer: oneOf(layer, LAYERS),
  };
}
