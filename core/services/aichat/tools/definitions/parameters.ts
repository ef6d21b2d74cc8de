/*
 * Small builders for the JSON schemas by which the tools describe their arguments. `fields` makes
 * the outer object and the others make what goes into it; they nest, as when a `list` takes
 * `fields` for its items.
 */
import type { ToolDefinition } from '../../../llm/types';

export type ToolDescription = Omit<ToolDefinition['function'], 'name'>;

/** A piece of a JSON schema. */
type Schema = Readonly<Record<string, unknown>>;

/**
 * Without `required` the key is missing altogether, and without any argument the result describes
 * a tool that takes none.
 */
export function fields(properties: Readonly<Record<string, Schema>> = {}, required?: readonly string[]) {
  return { type: 'object', properties, ...(required && { required }) } as const;
}

export const text = (description: string): Schema => ({ type: 'string', description });
export const number = (description: string): Schema => ({ type: 'number', description });
export const flag = (description: string): Schema => ({ type: 'boolean', description });

export function integer(
  description: string,
  bounds: { readonly minimum: number; readonly maximum?: number },
): Schema {
  // With `{ minimum: 1 }` alone there is no `maximum` key, so the number is open upwards.
  return { type: 'integer', description, ...bounds };
}

export function choice(values: readonly string[], description: string): Schema {
  return { type: 'string', enum: values, description };
}

export function list(items: Schema, description: string): Schema {
  return { type: 'array', description, items };
}

export const TAGS = text('标签，多个用英文逗号分隔');
export const PAGE = integer('结果页码，默认 1', { minimum: 1 });
