import { isBlock } from '../../../../common/html/dom';

/** Whether a browser shows it on lines of its own. */
export function isBlockElement(node: Node): node is Element {
  return node instanceof Element && isBlock(node);
}

/** Each answer serves the elements around it too. */
const holders = new WeakMap<Element, boolean>();

/** Some programs wrap whole paragraphs in an element that is meant for words. */
export function holdsBlocks(node: Node): node is Element {
  if (!(node instanceof Element)) return false;
  let answer = holders.get(node);
  if (answer === undefined) {
    answer = [...node.children].some((child) => isBlockElement(child) || holdsBlocks(child));
    holders.set(node, answer);
  }
  return answer;
}
