/*
 * Gives tests a memory service and records for its searches to find, with no real store behind
 * them. A few reads answer as an empty store would; the other methods throw until the test
 * replaces them, which works because its overrides are spread last.
 */
import type { FoundMemory } from '../../../common/types/ai/memory';
import type { Mem0Service } from '../memory/Mem0Service';
import { type Behaviour, createStandIn } from '../testStandIn';

/** A memory that is ready and empty. What else a test expects of it, the test has to give. */
export function fakeMemory(overrides: Behaviour<Mem0Service> = {}): Mem0Service {
  return createStandIn({
    isAvailable: () => true,
    // Hands back the caller's default, so the code under test behaves as if nothing had been set.
    getSetting: (_key, defaultValue) => defaultValue,
    searchMemories: () => [],
    getMemories: () => [],
    getContent: () => undefined,
    getProfileMemories: () => [],
    addMemory: unexpected,
    updateMemory: unexpected,
    supersedeMemory: unexpected,
    softDeleteMemory: unexpected,
    deleteMemory: unexpected,
    clearUserMemories: unexpected,
    getStats: unexpected,
    revertChanges: unexpected,
    cleanupMemories: unexpected,
    getStatus: unexpected,
    initialize: unexpected,
    downloadModel: unexpected,
    cancelDownload: unexpected,
    setActiveModel: unexpected,
    setSetting: unexpected,
    ...overrides,
  });
}

/**
 * `fields` wins over the values here, so a test about ranking or age passes its own scores and
 * times.
 */
export function foundMemory(id: number, content: string, fields: Partial<FoundMemory> = {}): FoundMemory {
  return {
    id,
    content,
    metadata: {},
    category: 'preference',
    memory_layer: 'profile',
    source: 'user_manual',
    source_key: null,
    created_at: 0,
    updated_at: 0,
    score: 0.5,
    vecScore: 0.5,
    ...fields,
  };
}

/**
 * The return type `never` fits in place of any result, so one function can stand for all these
 * methods.
 */
function unexpected(): never {
  throw new Error('The test did not expect this call of the memory');
}
