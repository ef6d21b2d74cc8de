/*
 * Renders an HTML text to PDF or PNG bytes and counts the pictures that did not load.
 * ExportBrowser keeps the promise of a running browser, which overlapping calls share, and ends it
 * after IDLE_MS without work. TemporaryBrowser owns the process and its folder: for a document it
 * writes a file, opens a page, loads the file and hands the page to the callback from toPdf or
 * toPng, then closes the page and removes the file. The callbacks adapt the page with scripts and
 * fetch the result over the debugging protocol.
 */
import { rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import type { PagePrinter, PrintedDocument } from '../../types/printing';
import { BrowserProcess } from './BrowserProcess';
import { exportBrowserFlags } from './browserFlags';
import { findBrowser } from './findBrowser.mjs';
import { fitTallPictures } from './fitTallPictures';
import { FIT_WIDE_PARTS } from './fitWideParts';
import type { ProtocolSession } from './ProtocolSession';
import { SHRINK_PHOTOS } from './shrinkPhotos';
import { makeTemporaryFolder } from './writableFolders';

const MARGIN = 0.4;
const A4 = { paperWidth: 8.27, paperHeight: 11.69 };
const MARGINS = { marginTop: MARGIN, marginBottom: MARGIN, marginLeft: MARGIN, marginRight: MARGIN };
/** In pixels, of which an inch has 96. */
const PRINTED_WIDTH = Math.floor((A4.paperWidth - 2 * MARGIN) * 96);
/**
 * 10.89 inches times 96 is 1045.44, so 1045; the width above comes to 717 in the same way.
 */
const PRINTED_HEIGHT = Math.floor((A4.paperHeight - 2 * MARGIN) * 96);
const PICTURE = { width: 820, minHeight: 200, maxHeight: 20_000, bottomMargin: 24 };

/** A picture can stand on a server that never answers. The document goes without it then. */
const LOAD_TIMEOUT_MS = 10_000;
/**
 * An image has no natural width when it failed, and also when it was still without data as the
 * time ran out.
 */
const COUNT_MISSING = '[...document.images].filter(({ naturalWidth }) => naturalWidth === 0).length';
/** What a page still does after it has loaded, such as laying out with its fonts. */
const SETTLING_MS = 350;
const RESIZING_MS = 250;
/** A large picture leaves the browser with much memory, so it does not stay for long. */
const IDLE_MS = 5000;
const PIECE_SIZE = 16 * 1024 * 1024;

type Print = (page: ProtocolSession) => Promise<Uint8Array>;

/** Turns documents into files in a second browser that shows nothing. It runs only while it is needed. */
export class ExportBrowser implements PagePrinter {
  private running?: Promise<TemporaryBrowser>;
  /**
   * Counts calls from before the browser is started until their result or error is there. The idle
   * timer is set only when this is back at 0.
   */
  private pagesInWork = 0;
  private idleTimer?: NodeJS.Timeout;
  /** Also of one that ends because nobody has needed it for a while. */
  private ending: Promise<unknown> = Promise.resolve();

  constructor(private readonly loadTimeoutMs = LOAD_TIMEOUT_MS) {}

  toPdf(html: string): Promise<PrintedDocument> {
    // The order matters: paper width and print styles come first, because the scripts after them
    // measure the layout that these produce. The photo script is awaited since it works
    // asynchronously, and printing comes last.
    return this.withPage(html, async (page) => {
      await setPageSize(page, PRINTED_WIDTH, 1);
      await page.send('Emulation.setEmulatedMedia', { media: 'print' });
      await page.send('Runtime.evaluate', { expression: SHRINK_PHOTOS, awaitPromise: true });
      await page.send('Runtime.evaluate', { expression: FIT_WIDE_PARTS });
      await page.send('Runtime.evaluate', { expression: fitTallPictures(PRINTED_HEIGHT) });
      const { stream } = await page.send<{ stream: string }>('Page.printToPDF', {
        transferMode: 'ReturnAsStream',
        printBackground: true,
        generateDocumentOutline: true,
        ...A4,
        ...MARGINS,
      });
      return readStream(page, stream);
    });
  }

  toPng(html: string, scaleFactor = 1): Promise<PrintedDocument> {
    // The height is measured after wide parts were fitted, as that can change it. The page then
    // gets its full height and a moment to lay out anew before the capture. With a scaleFactor of
    // 2, the 820 wide page gives a picture 1640 pixels wide.
    return this.withPage(html, async (page) => {
      const { width } = PICTURE;
      await page.send('Runtime.evaluate', { expression: FIT_WIDE_PARTS });
      const height = await measureHeight(page);
      await setPageSize(page, width, height, scaleFactor);
      await sleep(RESIZING_MS);
      const clip = { x: 0, y: 0, width, height, scale: 1 };
      return capture(page, 'Page.captureScreenshot', { captureBeyondViewport: true, clip });
    });
  }

  async close(): Promise<void> {
    clearTimeout(this.idleTimer);
    // A browser that failed to start counts as none here, as the error already went to the call
    // that wanted it. The field is cleared before anything is awaited, so a call to withPage from
    // now on starts a new browser.
    const running = this.running?.catch(() => undefined);
    this.running = undefined;
    // The former ending is taken before the field is replaced. Thus a second close also waits for
    // a browser that the idle timer is just ending, though the field above no longer knows it.
    const [former, own] = [this.ending, running?.then((browser) => browser?.end())];
    this.ending = Promise.allSettled([former, own]);
    await former;
    await own;
  }

  private async withPage(html: string, work: Print): Promise<PrintedDocument> {
    clearTimeout(this.idleTimer);
    this.pagesInWork++;
    try {
      // The promise is stored, not the browser, so calls that come during the start wait for the
      // same one.
      this.running ??= this.start();
      return await (await this.running).withPage(html, work, this.loadTimeoutMs);
    } finally {
      this.pagesInWork--;
      // Only the last call to finish sets the timer, and the next call clears it. Without unref,
      // the waiting timer would keep the whole process alive.
      if (this.pagesInWork === 0) this.idleTimer = setTimeout(() => this.close(), IDLE_MS).unref();
    }
  }

  private async start(): Promise<TemporaryBrowser> {
    const forget = () => {
      this.running = undefined;
    };
    // A failed start is forgotten too, or later calls would get the same rejected promise again. A
    // browser that exits by itself is forgotten likewise, and the next call starts another.
    try {
      const browser = await TemporaryBrowser.start();
      browser.exited.then(forget);
      return browser;
    } catch (error) {
      forget();
      throw error;
    }
  }
}

/** A browser whose profile and documents go with it. */
class TemporaryBrowser {
  private documentCount = 0;

  private constructor(
    private readonly process: BrowserProcess,
    private readonly folder: string,
  ) {}

  static async start(): Promise<TemporaryBrowser> {
    const program = findBrowser();
    if (!program) throw new Error('No browser was found. ZEZAR_BROWSER can name one.');
    const folder = await makeTemporaryFolder(program, 'zezar-export-');
    // Until the constructor has run, nobody else knows the folder, so a failed launch has to
    // remove it here.
    try {
      const flags = exportBrowserFlags(path.join(folder, 'profile'));
      return new TemporaryBrowser(await BrowserProcess.start(program, flags), folder);
    } catch (error) {
      await remove(folder);
      throw error;
    }
  }

  get exited(): Promise<void> {
    return this.process.exited;
  }

  async withPage(html: string, print: Print, loadTimeoutMs: number): Promise<PrintedDocument> {
    const { pipe } = this.process;
    this.documentCount++;
    // The number is raised and used before the first await, so documents in work at the same time
    // get different files.
    const file = path.join(this.folder, `${this.documentCount}.html`);
    await writeFile(file, html);
    const { targetId } = await pipe.send<{ targetId: string }>('Target.createTarget', { url: 'about:blank' });
    try {
      const page = await pipe.attach(targetId);
      // The page is never shorter than the place for it, so that place starts small.
      await setPageSize(page, PICTURE.width, 1);
      await load(page, pathToFileURL(file).href, loadTimeoutMs);
      const missingPictures = await readNumber(page, COUNT_MISSING);
      // The await inside the try holds back the cleanup below until the PDF stream or the picture
      // has been read completely.
      return { file: await print(page), missingPictures };
    } finally {
      // Settled rather than all: a failed cleanup must not replace the result or hide the error of
      // the work.
      await Promise.allSettled([pipe.send('Target.closeTarget', { targetId }), rm(file)]);
    }
  }

  async end(): Promise<void> {
    // The process goes first, since it still uses the profile in the folder.
    await this.process.end();
    await remove(this.folder);
  }
}

async function load(page: ProtocolSession, url: string, timeoutMs: number): Promise<void> {
  await page.send('Page.enable');
  // Listens before navigating, or a quick page could fire its load event unheard.
  const loaded = new Promise<void>((resolve) => page.on('Page.loadEventFired', () => resolve()));
  await page.send('Page.navigate', { url });
  // Whichever comes first decides: true from the load event, false from the clock. Running out of
  // time is no error; loading is stopped and the page is used as it stands.
  const isLoaded = await Promise.race([loaded.then(() => true), sleep(timeoutMs, false)]);
  if (!isLoaded) await page.send('Page.stopLoading');
  await sleep(SETTLING_MS);
}

async function setPageSize(
  page: ProtocolSession,
  width: number,
  height: number,
  deviceScaleFactor = 1,
): Promise<void> {
  const metrics = { width, height, deviceScaleFactor, mobile: false };
  await page.send('Emulation.setDeviceMetricsOverride', metrics);
}

async function measureHeight(page: ProtocolSession): Promise<number> {
  const expression = 'Math.max(document.body.scrollHeight, document.documentElement.scrollHeight)';
  const height = Math.ceil(await readNumber(page, expression)) + PICTURE.bottomMargin;
  // Content of 100 pixels gives 124 with the margin and is raised to 200; 30,000 is cut to 20,000.
  return Math.max(PICTURE.minHeight, Math.min(PICTURE.maxHeight, height));
}

async function readNumber(page: ProtocolSession, expression: string): Promise<number> {
  const { result } = await page.send<{ result: { value: number } }>('Runtime.evaluate', { expression });
  return result.value;
}

async function capture(page: ProtocolSession, method: string, params: object): Promise<Uint8Array> {
  return Buffer.from((await page.send<{ data: string }>(method, params)).data, 'base64');
}

/** In pieces: as a single answer, a document of many pictures would be a longer text than there can be. */
async function readStream(page: ProtocolSession, handle: string): Promise<Uint8Array> {
  const pieces: Buffer[] = [];
  for (let isOver = false; !isOver; ) {
    // A piece of 16 MiB arrives as about 22 million base64 characters. Each read goes on where the
    // last one ended, so the pieces must be asked for one after the other.
    const piece = await page.send<{ data: string; eof: boolean }>('IO.read', { handle, size: PIECE_SIZE });
    pieces.push(Buffer.from(piece.data, 'base64'));
    isOver = piece.eof;
  }
  return Buffer.concat(pieces);
}

/** The browser's helpers write to the folder for a moment after it has ended. */
async function remove(folder: string): Promise<void> {
  await rm(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
}
