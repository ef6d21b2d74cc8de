/*
 * Runs each sample in COMPARE_SAMPLES, a JSON list of files and folders, through the importer and
 * notes the answer under the file's name. HTML pages also go through the clipper, as articles. The
 * pages of readSites follow in the same Results, which is written out last, when all notes are in.
 */
import fs from 'node:fs';
import path from 'node:path';
import { it } from 'vitest';
import { readPage } from '../../../core/services/clipper/page/readPage';
import { convertDocument } from '../../../core/services/documents/DocumentConverter';
import { Results } from './Results.mjs';
import { readSites } from './readSites.mjs';

const DOCUMENT = /\.(x?html?|mht(ml)?|docx?|xlsx?|pptx?|pdf|rtf|epub|odt|ods|csv)$/i;

it('reads pages and documents', async () => {
  const results = new Results();
  // JSON puts a line break inside a string as \n; turned back, long Markdown stands line under
  // line.
  const show = (answer) => JSON.stringify(answer, null, 1).replaceAll('\\n', '\n');
  for (const file of JSON.parse(process.env.COMPARE_SAMPLES).flatMap(listFiles)) {
    const name = path.basename(file);
    const isLeftOut = process.env.COMPARE_SKIP && name.startsWith(process.env.COMPARE_SKIP);
    if (!DOCUMENT.test(name) || isLeftOut) continue;
    const buffer = fs.readFileSync(file);
    await results.note(`imported · ${name}`, async () =>
      show(await convertDocument({ name, buffer, baseDir: path.dirname(file) })),
    );
    if (!/\.x?html?$/i.test(name)) continue;
    const page = { job: 'article', html: buffer.toString(), url: `https://example.org/${name}` };
    await results.note(`clipped · ${name}`, async () => show(await readPage(page)));
  }
  await readSites(results);
  results.write('documents');
});

function listFiles(place) {
  if (!fs.statSync(place).isDirectory()) return [place];
  // The recursive listing names folders too; the DOCUMENT test passes over names without a
  // document's ending.
  return fs.readdirSync(place, { recursive: true }).map((name) => path.join(place, name));
}
