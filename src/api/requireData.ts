import type { ResultEnvelope } from '../../common/types/result';

/** What an answer carries. A failure is thrown, with `failure` as its message where the core gave none. */
export function requireData<Data>(answer: ResultEnvelope<Data>, failure: string): Data {
  if (!answer.success) throw new Error(answer.error || failure);
  if (answer.data === undefined) throw new Error(failure);
  return answer.data;
}

/** The same, but nothing after a failure. */
export function dataOf<Data>(answer: ResultEnvelope<Data>): Data | undefined {
  return answer.success ? answer.data : undefined;
}
