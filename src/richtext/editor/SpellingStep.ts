import type { Node } from '@tiptap/pm/model';
import { Step, StepMap, StepResult } from '@tiptap/pm/transform';

/** Changes nothing in the document. Undo and redo pass it where a text came in whole, and tell by it how to spell the rest. */
export class SpellingStep extends Step {
  constructor(
    readonly from: number,
    readonly to: number,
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
    return new SpellingStep(this.to, this.from);
  }

  override map(): Step {
    return this;
  }

  override toJSON(): object {
    return { stepType: 'spelling', from: this.from, to: this.to };
  }

  static override fromJSON(_: unknown, { from, to }: { from: number; to: number }): Step {
    return new SpellingStep(from, to);
  }
}

Step.jsonID('spelling', SpellingStep);
