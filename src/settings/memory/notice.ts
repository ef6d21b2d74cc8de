/** The outcome of the last action, which stands until the user closes it or another takes its place. */
export interface MemoryNotice {
  readonly kind: 'success' | 'error';
  readonly text: string;
}

export type SetNotice = (notice: MemoryNotice | null) => void;

export const succeeded = (text: string): MemoryNotice => ({ kind: 'success', text });

export const failed = (text: string): MemoryNotice => ({ kind: 'error', text });
