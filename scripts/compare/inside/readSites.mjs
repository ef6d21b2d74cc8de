import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { JSDOM } from 'jsdom';
import { readPage } from '../../../core/services/clipper/page/readPage';
import { convertDocument } from '../../../core/services/documents/DocumentConverter';
import { sites } from './sites.mjs';

/** Whole pages in the markup of many systems, of whose text clips once lacked a part. They are marked like the others. */
const FOLDER = path.join(import.meta.dirname, 'pages');
const pages = readdirSync(FOLDER).map((name) => ({
  name,
  html: readFileSync(path.join(FOLDER, name), 'utf8'),
}));

const MARKS = / data-(?:keep|drop)/g;

/** What pages become that sites write in their own ways, and before it, what a reader would miss or didn't come for. */
export async function readSites(results) {
  for (const { name, html } of [...sites, ...pages]) {
    const page = html.replace(MARKS, '');
    const saved = Buffer.from(`<!-- saved from url=(0028)https://example.org/a/b.html -->\n${page}`);
    const { document } = new JSDOM(html).window;
    const judge = (markdown = '') => `${listFaults(document, markdown)}${markdown}`;
    await results.note(`clipped · site, ${name}`, async () =>
      judge((await readPage({ job: 'article', html: page, url: 'https://example.org/a/b.html' }))?.markdown),
    );
    await results.note(`imported · site, ${name}`, async () =>
      judge((await convertDocument({ name: 'a.html', buffer: saved })).markdown),
    );
  }
}

function listFaults(document, markdown) {
  const words = toLetters(markdown.replace(/\]\([^)]*\)/g, ''));
  const isThere = (part) =>
    part.nodeName === 'IMG' ? /!\[|［图片］/.test(markdown) : words.includes(toLetters(part.textContent));
  const name = (part) => part.textContent.trim().slice(0, 40) || part.getAttribute('src');
  const kept = [...document.querySelectorAll('[data-keep]')].filter((part) => !isThere(part));
  const left = [...document.querySelectorAll('[data-drop]')].filter(isThere);
  return [
    ...kept.map((part) => `MISSING: ${name(part)}\n`),
    ...left.map((part) => `CAME: ${name(part)}\n`),
  ].join('');
}

function toLetters(text) {
  return text.replace(/[^\p{L}\p{N}]+/gu, '');
}
