/*
 * Turns small HTML documents into PDF and PNG files and measures the results: page objects counted
 * in the PDF's bytes, sizes and single pixels read from the decoded picture. One exporter serves
 * the file, apart from a test that makes its own. Temporary folders land in a private TMPDIR, so
 * the last test can count them.
 */
import { once } from 'node:events';
import { mkdtempSync, readdirSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PNG } from 'pngjs';
import { afterAll, describe, expect, it, vi } from 'vitest';
import { ExportBrowser } from '../../core/shell/thread/browser/exportBrowser';
import { removeFolder } from '../support/cleanUp';

// Other tests export at the same time.
const ownFolder = mkdtempSync(path.join(tmpdir(), 'zezar-tests-'));
// Set after ownFolder is made, which therefore lies in the usual place, and before the first
// export: os.tmpdir reads the variable at each call.
vi.stubEnv('TMPDIR', ownFolder);

const exporter = new ExportBrowser();
afterAll(async () => {
  await exporter.close();
  await removeFolder(ownFolder);
});

const listFolders = () => readdirSync(ownFolder).filter((name) => name.startsWith('zezar-export-'));
const readPicture = async (body: string) =>
  PNG.sync.read(Buffer.from((await exporter.toPng(`<!doctype html>${body}`)).file));
/**
 * Four bytes a pixel, row by row, of which the alpha is dropped: in a picture 820 wide, x 400 in
 * row 1 starts at byte (820 + 400) * 4 = 4880.
 */
const readPixel = ({ data, width }: PNG, x: number, y: number) => [
  ...data.subarray((y * width + x) * 4).subarray(0, 3),
];

describe('ExportBrowser', () => {
  it('makes a PDF of A4 pages', async () => {
    const { file: pdf } = await exporter.toPdf(
      '<!doctype html><meta charset="utf-8"><p>文字</p><div style="height: 3150px">',
    );
    const text = Buffer.from(pdf).toString('latin1');
    expect(text.startsWith('%PDF-')).toBe(true);
    // latin1 keeps one character per byte, so a pattern can search the binary data. The word
    // boundary leaves out /Pages, the node that holds the pages.
    expect(text.match(/\/Type \/Page\b/g)).toHaveLength(4);
    const [, width, height] = /\/MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/.exec(text) ?? [];
    expect([Math.round(Number(width)), Math.round(Number(height))]).toEqual([596, 842]);
  });

  it.each([
    { name: 'a short document', contentHeight: 10, height: 200 },
    { name: 'an ordinary one', contentHeight: 1500, height: 1524 },
  ])('makes a picture of $name', async ({ contentHeight, height }) => {
    const picture = await readPicture(`<body style="margin: 0"><div style="height: ${contentHeight}px">`);
    expect([picture.width, picture.height]).toEqual([820, height]);
  });

  it('makes a picture with the pixels of a sharper display', async () => {
    // One CSS pixel, half red and half blue. At scale 2 it covers two pixels of the picture, so
    // each colour gets its own.
    const dot = 'width: 1px; height: 9px; background: linear-gradient(90deg, #f00 50%, #00f 50%)';
    const html = `<!doctype html><body style="margin: 0"><div style="${dot}">`;
    const picture = PNG.sync.read(Buffer.from((await exporter.toPng(html, 2)).file));
    expect([picture.width, picture.height]).toEqual([1640, 400]);
    expect([0, 1].map((x) => readPixel(picture, x, 4))).toEqual([
      [255, 0, 0],
      [0, 0, 255],
    ]);
  });

  it('ends the picture of a document that is too long, and shows the right part to the last line', async () => {
    const colours = 'linear-gradient(rgb(255, 0, 0), rgb(0, 0, 255))';
    const picture = await readPicture(`<body style="margin: 0; height: 40000px; background: ${colours}">`);
    expect([picture.width, picture.height]).toEqual([820, 20_000]);
    expect(readPixel(picture, 400, 0)).toEqual([255, 0, 0]);
    // The cut at 20,000 is half of 40,000, so the last row has the colour midway between red and
    // blue. Squeezing the whole document in would end in blue.
    expect(readPixel(picture, 400, 19_999)).toEqual([128, 0, 128]);
  });

  it('makes a formula that is too wide fit, and nothing else smaller', async () => {
    const formula =
      '<style>.math-block { overflow: hidden } i { display: inline-block; height: 1em; ' +
      'width: calc(2000px * var(--fit, 1)); background: linear-gradient(90deg, red 99%, rgb(0, 0, 255) 99%) }</style>' +
      '<div class="math-block"><i></i></div>';
    const picture = await readPicture(formula);
    // The body's margins of 8 leave 804 of 820 pixels. Fitted into that, by a --fit of 0.402, the
    // formula ends at 812 and its last hundredth, the blue one, begins at about 804. Without
    // fitting, this pixel would be red.
    expect(readPixel(picture, 804, 15)).toEqual([0, 0, 255]);

    const { file: pdf } = await exporter.toPdf(`<!doctype html>${formula}<div style="height: 3150px">`);
    expect(
      Buffer.from(pdf)
        .toString('latin1')
        .match(/\/Type \/Page\b/g),
    ).toHaveLength(4);
  });

  it.each([
    { name: 'a photo of a screen on one page', height: 2340, pages: 1 },
    { name: 'a whole conversation on as many as it takes', height: 5000, pages: 4 },
  ])('shows $name', async ({ height, pages }) => {
    // The first picture is 2.17 times as high as wide and an A4 page 1.41 times, so it must become
    // narrower to stay on one page; the second, at 4.63 times, is split instead.
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1080" height="${height}"/>`;
    const html = `<img style="display: block; max-width: 100%" src="data:image/svg+xml,${encodeURIComponent(picture)}">`;
    const { file: pdf } = await exporter.toPdf(`<!doctype html><body style="margin: 0">${html}`);
    expect(
      Buffer.from(pdf)
        .toString('latin1')
        .match(/\/Type \/Page\b/g),
    ).toHaveLength(pages);
  });

  it('goes without a picture whose server never answers, and counts it', async () => {
    const silent = createServer(() => {}).listen(0, '127.0.0.1');
    await once(silent, 'listening');
    const { port } = silent.address() as AddressInfo;
    const hasty = new ExportBrowser(500);
    const dot = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';
    const html = `<!doctype html><p>文字</p><img src="http://127.0.0.1:${port}/a.png"><img src="${dot}">`;
    const pdf = await hasty.toPdf(html);
    expect(Buffer.from(pdf.file).toString('latin1').startsWith('%PDF-')).toBe(true);
    // The small picture is part of the document itself, so just the one from the silent server
    // counts, in both formats.
    expect([pdf.missingPictures, (await hasty.toPng(html)).missingPictures]).toEqual([1, 1]);
    await hasty.close();
    silent.close();
  });

  it('leaves nothing behind, and starts again when it is needed', async () => {
    await exporter.close();
    // Covers the folder of the hasty exporter too, which must have gone when that was closed.
    expect(listFolders()).toEqual([]);
    await exporter.toPng('Once more');
    expect(listFolders()).toHaveLength(1);
  });
});
