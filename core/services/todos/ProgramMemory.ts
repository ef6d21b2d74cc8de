/** What is remembered of a note or todo for each program that works beside the user. */
export class ProgramMemory<Value> {
  /** What was set last stands at the end. */
  private readonly programs = new Map<string, Map<number, Value>>();

  set(program: string, id: number, value: Value): void {
    const values = this.programs.get(program) ?? new Map<number, Value>();
    values.delete(id);
    this.programs.set(program, values.set(id, value));
  }

  get(program: string, id: number): Value | undefined {
    return this.programs.get(program)?.get(id);
  }

  /** As many as have this size together. */
  keepLatest(program: string, mostSize: number, sizeOf: (value: Value) => number): void {
    const values = this.programs.get(program) ?? new Map<number, Value>();
    let size = 0;
    for (const [id, value] of [...values].reverse()) {
      size += sizeOf(value);
      if (size > mostSize) values.delete(id);
    }
  }

  forget(program: string): void {
    this.programs.delete(program);
  }
}

/** What is left out stays known as it was. */
export function addKnown<Fields extends object>(known: Fields | undefined, given: Fields): Fields {
  const fields = Object.entries(given).filter(([, value]) => value !== undefined);
  return Object.assign({}, known, Object.fromEntries(fields));
}

/**
 * A program goes on from what it has sent. Who has sent a single field is told by the answer what that says now, and means it
 * when it sends the same again. Of `joined` fields it may go on from its own text all the same.
 */
export function addSent<Fields extends object>(
  known: Fields | undefined,
  sent: Fields,
  { written, joined }: { readonly written: object | null; readonly joined: readonly string[] },
): Fields {
  const names = Object.entries(sent).flatMap(([name, value]) => (value === undefined ? [] : [name]));
  const isTold = (name: string) => names.length === 1 && names.includes(name) && !joined.includes(name);
  const told = Object.entries(written ?? {}).filter(([name]) => isTold(name));
  return addKnown(known, Object.assign({}, sent, Object.fromEntries(told)));
}
