/** Whatever takes the id of an instance also takes that of a draft, and tells them apart by this. */
export const DRAFT_PREFIX = '__draft__';

export function isDraftId(ref: unknown): boolean {
  return typeof ref === 'string' && ref.startsWith(DRAFT_PREFIX);
}
