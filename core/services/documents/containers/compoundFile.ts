import { TOO_LARGE_OR_DAMAGED } from '../limits';
import { asBuffer } from './bytes';
import { failAsDamaged } from './failAsDamaged';

/** The container of the older Office formats, and of every Office file with a password. */
export interface CompoundFile {
  /** By its path from the top. Most of those further down belong to embedded documents. */
  stream(name: string): Buffer | null;
}

export async function compoundFileOf(bytes: Uint8Array): Promise<CompoundFile> {
  const { CFB } = await import('@e965/xlsx');
  let container: unknown;
  try {
    container = CFB.read(asBuffer(bytes), { type: 'buffer' });
  } catch (error) {
    failAsDamaged(error);
  }
  return {
    stream(name) {
      const entry: { readonly content?: ArrayLike<number>; readonly size: number } | null = CFB.find(
        container,
        `/${name}`,
      );
      if (!entry) return null;
      if ((entry.content?.length ?? 0) < entry.size) throw new Error(TOO_LARGE_OR_DAMAGED);
      return entry.content instanceof Uint8Array
        ? asBuffer(entry.content)
        : Buffer.from(Array.from(entry.content ?? []));
    },
  };
}
