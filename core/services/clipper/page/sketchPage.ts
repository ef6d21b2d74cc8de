import type { HtmlDocument } from 'jsdom';
import { type HtmlElement, type HtmlNode, isElement } from '../../htmlToMarkdown/dom';
import { type Block, countText, isSeen, lettersOf } from './outline';

/** Leads from the words of the sketch to their part of the page. */
const NUMBER = 'data-zezar-block';

/** Where a page tells what it is about. */
const FACTS = 'meta, script[type="application/ld+json"]';
/** By these the finder knows who has written a text, and what speaks for one. */
const TELLING = ['class', 'id', 'role', 'rel', 'itemprop', 'itemtype', 'property', 'name', 'content', 'type'];
const AUTHOR = /author|byline|dateline|name/i;
/** It weighs the parts of a box against each other. A hundred tell what thousands would, and sooner, with those that are long. */
const MOST_PARTS = 100;
const LEAST_SHARE = 0.05;
const MOST_LETTERS = 1000;

interface Sketch {
  readonly document: HtmlDocument;
  /** By their numbers. */
  readonly blocks: readonly Block[];
}

/** A copy for the finder, which takes it apart: the parts of a page with their words, links and pictures, and little else. */
export function sketchPage(original: HtmlDocument, page: Block, leftOut: ReadonlySet<HtmlElement>): Sketch {
  const title = original.querySelector('title')?.textContent ?? '';
  const document = original.implementation.createHTMLDocument(title);
  const numbers = new Map<Block, number>();

  function copy(element: HtmlElement): HtmlElement {
    // Browsers read also names that nobody may give.
    const made = document.createElement(/^[A-Z\d]+$/.test(element.nodeName) ? element.nodeName : 'div');
    for (const name of TELLING) {
      const value = element.getAttribute(name);
      if (value) made.setAttribute(name, value);
    }
    return made;
  }

  function drawBlock(block: Block, into: HtmlElement): void {
    if (leftOut.has(block.element)) return;
    if (block.at >= MOST_PARTS && countText(block) < countText(block.around ?? page) * LEAST_SHARE) return;
    const made = copy(block.element);
    into.append(made);
    if (block.isWhole) drawText(block.element, made, block);
    else fill(made, block.element, block);
  }

  function fill(into: HtmlElement, element: HtmlElement, block: Block): void {
    // What only marks words has no parts of its own.
    const parts = block.element === element ? block.parts : [];
    let next = 0;
    for (let node = element.childNodes[0] ?? null; node; node = node.nextSibling) {
      const part = parts[next];
      if (part && node === part.element) {
        next++;
        drawBlock(part, into);
      } else if (node.nodeName === '#text') drawText(node, into, block);
      else if (isElement(node) && isSeen(node, leftOut)) fill(mark(node, into), node, block);
    }
  }

  /** The finder takes text out of one box and puts it into another, but leaves it in its own element. */
  function drawText({ textContent }: HtmlNode, into: HtmlElement, block: Block): void {
    const words = document.createElement('span');
    const number = numbers.get(block) ?? numbers.size;
    numbers.set(block, number);
    words.setAttribute(NUMBER, `${number}`);
    words.append(textContent?.slice(0, MOST_LETTERS) ?? '');
    into.append(textContent?.trim() ? words : ' ');
  }

  /** Of what marks words, the finder asks only for links, pictures and names. */
  function mark(element: HtmlElement, into: HtmlElement): HtmlElement {
    const { nodeName } = element;
    const isTelling = TELLING.some((name) => AUTHOR.test(element.getAttribute(name) ?? ''));
    if (nodeName !== 'IMG' && nodeName !== 'A' && !isTelling) return into;
    const made = copy(element);
    const leadsTo = nodeName === 'IMG' ? 'src' : 'href';
    made.setAttribute(leadsTo, element.getAttribute(leadsTo) ?? '');
    into.append(made);
    return made;
  }

  for (const fact of Array.from(original.querySelectorAll(FACTS))) {
    const made = copy(fact);
    made.append(fact.textContent ?? '');
    document.querySelector('head')?.append(made);
  }
  if (document.body) fill(document.body, page.element, page);
  return { document, blocks: [...numbers.keys()] };
}

/** How many letters of each block the finder has taken, without those of the blocks within. */
export function countTaken(found: HtmlElement, { blocks }: Sketch): ReadonlyMap<Block, number> {
  const taken = new Map<Block, number>();
  for (const words of Array.from(found.querySelectorAll(`[${NUMBER}]`))) {
    const block = blocks[Number(words.getAttribute(NUMBER))];
    if (block) taken.set(block, (taken.get(block) ?? 0) + lettersOf(words.textContent));
  }
  return taken;
}
