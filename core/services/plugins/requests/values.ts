import type { ResultEnvelope } from '../../../../common/types/result';
import { textOf } from '../../../utils/givenValues';

export { numberOf, textOf } from '../../../utils/givenValues';

/** Under this name it is remembered what the plugin has read and written. */
export const programOf = ({ plugin }: { readonly plugin: { readonly id: string } }) => `plugin ${plugin.id}`;

/** Null counts as not given: taken as a value, it would erase what is stored. */
export function givenText(value: unknown): string | undefined {
  return value === undefined || value === null ? undefined : textOf(value);
}

export function givenBoolean(value: unknown): boolean | undefined {
  return value === undefined || value === null ? undefined : Boolean(value);
}

export function givenFlag(value: unknown): 0 | 1 | undefined {
  if (value === undefined || value === null) return undefined;
  return value ? 1 : 0;
}

export function oneOf<const Choice extends string>(
  value: unknown,
  choices: readonly Choice[],
): Choice | undefined {
  return choices.find((choice) => choice === value);
}

export function sortOrderOf(value: unknown) {
  return oneOf(textOf(value).toUpperCase(), ['ASC', 'DESC']);
}

export function textsOf(value: unknown): string[] | undefined {
  return Array.isArray(value) ? value.map(textOf) : undefined;
}

/** For a field that must be filled and for a service that must be there. */
export function required<Value>(value: Value | null | undefined, failure: string): Value {
  if (!value) throw new Error(failure);
  return value;
}

export function requiredText(value: unknown, failure: string): string {
  return required(textOf(value), failure);
}

/** Throws a service's failure. */
export function unwrapServiceResponse<Data>(
  response: ResultEnvelope<Data>,
  failure: string,
): Data | undefined {
  if (!response.success) throw new Error(response.error || failure);
  return response.data;
}
