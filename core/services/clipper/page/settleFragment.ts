import { writeFields } from '../../../../common/html/fields';
import { settleHtml } from '../../../../common/html/settleHtml';
import { drawIn } from './drawIn';
import { holdsArticle, isServiceForm, isTest } from './forms';

/** A part of a page as plain HTML, which that of a page read here is already. What it asks for itself goes. */
export async function settleFragment(html: string, url: string, isPlain = false): Promise<string> {
  const { JSDOM, VirtualConsole } = await import('jsdom'); // takes a while to load
  // A console of its own keeps the complaints about style sheets out of the log.
  const { window } = new JSDOM(html, { virtualConsole: new VirtualConsole() });
  const { document } = window;
  if (!isPlain) settleHtml(document, { document, draw: drawIn(window), base: url });
  for (const form of Array.from(document.querySelectorAll('form'))) {
    const isQuestion = isTest(form) && !isServiceForm(form);
    if (!isQuestion && !holdsArticle(form)) form.remove();
  }
  writeFields(document, document);
  return document.body?.innerHTML ?? '';
}
