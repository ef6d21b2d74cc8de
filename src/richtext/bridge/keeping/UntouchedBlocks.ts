import type { Node } from '@tiptap/pm/model';
import { isEmptyParagraph } from '../isEmptyParagraph';
import type { SourceBlock } from '../reading/readSource';
import { fingerprint, isSameBlock } from './fingerprint';

/** Finds the blocks of a loaded text again in the edited document, wherever they stand now. */
export class UntouchedBlocks {
  private readonly byNode = new Map<Node, SourceBlock>();
  private byFingerprint: Map<string, SourceBlock[]> | undefined;

  constructor(blocks: readonly SourceBlock[]) {
    for (const block of blocks) {
      const [first] = block.nodes;
      if (first && !block.nodes.some(isAlwaysWritten)) this.byNode.set(first, block);
    }
  }

  /** By the index of the node that each begins with. */
  find(nodes: readonly Node[]): ReadonlyMap<number, SourceBlock> {
    const found = new Map<number, SourceBlock>();
    const used = new Set<SourceBlock>();
    const covered = new Set<number>();
    const search = (findCandidates: (node: Node) => readonly (SourceBlock | undefined)[]) => {
      for (const [index, node] of nodes.entries()) {
        if (covered.has(index) || isEmptyParagraph(node)) continue;
        const standsHere = (own: Node, offset: number) =>
          !covered.has(index + offset) && isSameBlock(own, nodes[index + offset]);
        const block = findCandidates(node).find(
          (one) => one && !used.has(one) && one.nodes.every(standsHere),
        );
        if (!block) continue;
        found.set(index, block);
        used.add(block);
        for (const offset of block.nodes.keys()) covered.add(index + offset);
      }
    };
    // The very nodes first, so that equal blocks of different spelling keep their own. Undo and rescans make new nodes.
    search((node) => [this.byNode.get(node)]);
    search((node) => this.findAlike(node));
    return found;
  }

  private findAlike(node: Node): readonly SourceBlock[] {
    if (!this.byFingerprint) {
      this.byFingerprint = new Map();
      for (const [first, block] of this.byNode) {
        const alike = this.byFingerprint.get(fingerprint(first)) ?? [];
        alike.push(block);
        this.byFingerprint.set(fingerprint(first), alike);
      }
    }
    return this.byFingerprint.get(fingerprint(node)) ?? [];
  }
}

/** Other parts of the program look for linked tasks and embeds by their one form, and a task's box follows its todo. */
export function isAlwaysWritten(node: Node): boolean {
  if (node.type.name.endsWith('Embed') || node.attrs.todoRef) return true;
  return !node.inlineContent && node.children.some(isAlwaysWritten);
}
