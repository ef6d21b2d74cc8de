import type { Node } from '@tiptap/pm/model';
import { Step, StepMap, StepResult } from '@tiptap/pm/transform';

/**
 * Changes nothing in the document. Undo and redo pass it where a text came in whole, and tell by it how to spell the rest. What a
 * step calls `from` and `to` is taken for places in the document.
 */
export class SpellingStep extends Step {
  constructor(
    private readonly before: number,
    readonly after: number,
  ) {
    super();
  }

  override apply(doc: Node): StepResult {
    return StepResult.ok(doc);
  }

  override getMap(): StepMap {
    return StepMap.empty;
  }

  override invert(): Step {
    return new SpellingStep(this.after, this.before);
  }

  override map(): Step {
    return this;
  }

  override toJSON(): object {
    return { stepType: 'spelling', before: this.before, after: this.after };
  }

  static override fromJSON(_: unknown, { before, after }: Record<'before' | 'after', number>): Step {
    return new SpellingStep(before, after);
  }
}

Step.jsonID('spelling', SpellingStep);
