import { readFileSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { runnerImport } from 'vite';
import { findBrowser } from '../core/shell/thread/browser/findBrowser.mjs';
import { inProject } from './paths.mjs';

// Draws the program's icons from build/logo.svg. Run it by hand when that has changed: node scripts/icons.mjs

const ICO_SIZES = [16, 24, 32, 48, 64, 256];
/** The menu bar of macOS gives the sign its colour, and the sign fills the height. */
const menuBarStyle = '#background { display: none } #sign path { stroke: #000 }';
const menuBarArea = '96 96 320 320';

const logo = readFileSync(inProject('build/logo.svg'), 'utf8');
const browser = await chromium.launch({
  executablePath: findBrowser(),
  chromiumSandbox: process.getuid?.() !== 0, // the browser has none for root
});
const page = await browser.newPage();

writeFileSync(inProject('logo.png'), await draw(512));
writeFileSync(inProject('logomac.png'), await draw(32, menuBarStyle, menuBarArea));
writeFileSync(inProject('extensions/chrome-clipper/icon.png'), await draw(128));
writeFileSync(inProject('build/logo.ico'), await makeIco());
await browser.close();

/**
 * @param {number} size
 * @param {string} [style]
 * @param {string} [area] the part of the logo that fills the picture
 */
async function draw(size, style = '', area = '0 0 512 512') {
  await page.setViewportSize({ width: size, height: size });
  const drawing = logo.replace('viewBox="0 0 512 512"', `viewBox="${area}"`);
  await page.setContent(`<style>body { margin: 0 } svg { display: block } ${style}</style>${drawing}`);
  return page.screenshot({ omitBackground: true });
}

async function makeIco() {
  /** @type {{ module: typeof import('../core/shell/desktop/icoFile') }} */
  const { module } = await runnerImport(inProject('core/shell/desktop/icoFile.ts'));
  const pictures = [];
  for (const size of ICO_SIZES) {
    const png = await draw(size);
    pictures.push({ getSize: () => ({ width: size, height: size }), toPng: () => png });
  }
  return module.writeIco(pictures);
}
