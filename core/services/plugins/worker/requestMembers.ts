/**
 * Builds the plugin's request functions from a table instead of writing each one out. For every
 * scope and action in the table, `createRequestMembers` makes a function that packs its arguments
 * into a payload and passes it, with both names, to `callHost`. The names listed for an operation
 * become the keys of that payload, in the order of the arguments, so reordering them changes what
 * a plugin's call means. On this side a new operation needs only an entry in the table.
 */
type CallHost = (scope: string, action: string, payload: unknown) => Promise<unknown>;

/** The one argument is the payload. */
const AS_GIVEN = 'as given';

/** For each operation, the names under which its arguments travel. */
const OPERATIONS: Readonly<Record<string, Readonly<Record<string, readonly string[] | typeof AS_GIVEN>>>> = {
  notes: {
    list: AS_GIVEN,
    getRandom: [],
    findById: ['id'],
    create: AS_GIVEN,
    update: ['id', 'data'],
    delete: ['id'],
  },
  todos: { list: AS_GIVEN, findById: ['id'], create: AS_GIVEN, update: ['id', 'data'], delete: ['id'] },
  tags: { list: [], create: ['name'], update: ['id', 'data'], delete: ['name'] },
  network: { fetch: ['url', 'options'] },
  clips: { save: ['clip', 'options'], clipUrl: ['url', 'options'] },
  clipboard: { readText: [], writeText: ['text'], readImage: [], writeImage: ['dataUrl'] },
  filesystem: {
    pickFile: AS_GIVEN,
    readFile: ['filePath', 'encoding'],
    pickDirectory: [],
    writeFile: ['filePath', 'content'],
  },
  search: { fullText: ['query', 'options'], filter: ['conditions'] },
  events: { subscribe: ['eventType', 'listenerId'], unsubscribe: ['listenerId'] },
  analytics: { notesStats: ['timeRange'], todosStats: ['timeRange'] },
  ai: { chat: ['messages', 'options'], isAvailable: [] },
  stt: { transcribe: ['audioFile', 'options'], isAvailable: [] },
  ui: { openNote: ['noteId'], openWindow: AS_GIVEN },
  storage: { getItem: ['key'], setItem: ['key', 'value'], removeItem: ['key'], clear: [] },
  notifications: { show: AS_GIVEN },
  mem0: {
    add: ['userId', 'content', 'options'],
    search: ['userId', 'query', 'options'],
    get: ['userId', 'options'],
    update: ['memoryId', 'content', 'options'],
    delete: ['memoryId'],
    clear: ['userId'],
    stats: ['userId'],
    isAvailable: [],
  },
  theme: {
    registerGlobalStyle: ['styleId', 'css', 'options'],
    unregisterGlobalStyle: ['styleId'],
    updateGlobalStyle: ['styleId', 'css', 'options'],
    listStyles: [],
  },
};

/** The members of a plugin's interface whose operations are requests to the host. */
export function createRequestMembers(callHost: CallHost): object {
  // The outer pass goes over the scopes, the inner one over their actions, so `notes.list` ends up
  // calling `callHost` with "notes" and "list".
  return mapValues(OPERATIONS, (operations, scope) =>
    mapValues(
      operations,
      (names, action) =>
        (...args: unknown[]) =>
          callHost(scope, action, toPayload(names, args)),
    ),
  );
}

function toPayload(names: readonly string[] | typeof AS_GIVEN, args: readonly unknown[]): unknown {
  // `notes.update(7, data)` travels as `{ id: 7, data }`. Arguments beyond the names are dropped,
  // missing ones stay as keys with `undefined`, and an empty list of names gives `{}`. With
  // `AS_GIVEN` the first argument goes through as it is.
  return names === AS_GIVEN ? args[0] : Object.fromEntries(names.map((name, index) => [name, args[index]]));
}

function mapValues<From, To>(table: Readonly<Record<string, From>>, map: (value: From, key: string) => To) {
  return Object.fromEntries(Object.entries(table).map(([key, value]) => [key, map(value, key)]));
}
