/** What is remembered of a note or todo for each program that works beside the user. */
export class ProgramMemory<Value> {
  private readonly programs = new Map<string, Map<number, Value>>();

  set(program: string, id: number, value: Value): void {
    const values = this.programs.get(program) ?? new Map<number, Value>();
    this.programs.set(program, values.set(id, value));
  }

  get(program: string, id: number): Value | undefined {
    return this.programs.get(program)?.get(id);
  }

  forget(program: string): void {
    this.programs.delete(program);
  }
}
