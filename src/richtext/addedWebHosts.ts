import { createMarkdownRenderer } from '../markdown/createMarkdownRenderer';
import { protectCodeAndMath } from '../markdown/normalise/protectCodeAndMath';
import { parseHtml } from '../markdown/paste/html/parseHtml';
import { renderNote } from '../markdown/renderNote';
import { replaceMarkdownLinks } from '../utils/previews/markdownLinks';
import { listPictureSources } from './bridge/reading/listPictureSources';

const renderer = createMarkdownRenderer({ html: true });

/**
 * What notes load by themselves, as each place reads it. The preview alone shows HTML. The timeline finds pictures by their
 * marks, in comments and front matter as well.
 */
const READINGS = [listPictureSources, listPreviewedSources, listMarkedSources];

/**
 * The hosts of web pictures and recordings that a text loads after a change and did not before. Whole addresses are
 * compared, since any part of one can carry words to its host. Nothing is loaded here.
 */
export function addedWebHosts(before: string, after: string): string[] {
  if (!mayLoad(after)) return [];
  const added = READINGS.flatMap((listSources) => {
    const known = new Set(listSources(before).flatMap(readWebAddress).map(String));
    return listSources(after)
      .flatMap(readWebAddress)
      .filter((address) => !known.has(String(address)));
  });
  return [...new Set(added.map(({ hostname }) => hostname))];
}

/** Spares most texts the work. Browsers read `<image>` as `<img>`. */
function mayLoad(markdown: string): boolean {
  return /!\[|<(?:img|image|input)/i.test(markdown);
}

function listPreviewedSources(markdown: string): string[] {
  if (!mayLoad(markdown)) return [];
  const { content } = parseHtml(renderNote(renderer, markdown));
  return [...content.querySelectorAll('[src]')].map((element) => element.getAttribute('src') ?? '');
}

function listMarkedSources(markdown: string): string[] {
  const sources: string[] = [];
  protectCodeAndMath(markdown, (visible) =>
    replaceMarkdownLinks(visible, '![', (_label, target) => {
      sources.push(target.replace(/\s.*$/s, ''));
      return '';
    }),
  );
  return sources;
}

/** Read as the browser does, which takes a path like `/\host` for a host too. */
function readWebAddress(source: string): URL | [] {
  if (!URL.canParse(source, location.href)) return [];
  const address = new URL(source, location.href);
  return /^https?:$/.test(address.protocol) && address.host !== location.host ? address : [];
}
