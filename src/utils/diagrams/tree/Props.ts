import { isRecord } from '../../../../common/isRecord';
import { resolveTone, type TonePair } from '../elements/designTokens';

/** The fields of something that a model wrote: any of them may be missing or of another kind. */
export class Props {
  readonly values: Readonly<Record<string, unknown>>;

  constructor(values: unknown) {
    this.values = isRecord(values) ? values : {};
  }

  get(key: string): unknown {
    return this.values[key];
  }

  /** Null counts as absent. */
  has(key: string): boolean {
    return this.get(key) !== undefined && this.get(key) !== null;
  }

  isSet(key: string): boolean {
    return !!this.get(key);
  }

  /** For what is on unless it is switched off. */
  isOff(key: string): boolean {
    return this.get(key) === false;
  }

  /** The first of these fields that says something, else the empty text. A 0 says something. */
  text(...keys: readonly string[]): string {
    return keys.map((key) => (this.isOff(key) ? '' : asText(this.get(key)))).find(Boolean) ?? '';
  }

  number(key: string): number | undefined {
    const value = this.get(key);
    return typeof value === 'number' ? value : undefined;
  }

  /** A number that is not negative, also when it was written as text. */
  amount(key: string): number | undefined {
    const value = this.has(key) ? Number(this.get(key)) : Number.NaN;
    return Number.isFinite(value) && value >= 0 ? value : undefined;
  }

  tone(key = 'tone'): TonePair | undefined {
    return resolveTone(this.get(key));
  }

  list(key: string): readonly unknown[] {
    const value = this.get(key);
    return Array.isArray(value) ? value : [];
  }

  /** The entries of `items`; a bare text is an entry's title. */
  items(): Props[] {
    return this.list('items').map((item) => new Props(typeof item === 'string' ? { title: item } : item));
  }
}

export function asText(value: unknown): string {
  return String(value ?? '');
}
