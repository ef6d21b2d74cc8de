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
const NAME_FONT = 'node_modules/@fontsource-variable/noto-sans-sc/files/noto-sans-sc-latin-wght-normal.woff2';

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
writeFileSync(inProject('src/settings/about/about_lightmode.png'), await drawWithName('#23403b'));
writeFileSync(inProject('src/settings/about/about_darkmode.png'), await drawWithName('#e6f0ec'));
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

/**
 * The picture of the about page, at three times the size at which it is shown.
 *
 * @param {string} color of the name
 */
async function drawWithName(color) {
  const font = readFileSync(inProject(NAME_FONT), 'base64');
  await page.setViewportSize({ width: 720, height: 360 });
  await page.setContent(`<style>
    @font-face { font-family: Name; font-weight: 100 900; src: url(data:font/woff2;base64,${font}) }
    body { display: flex; align-items: center; justify-content: center; gap: 48px; height: 360px; margin: 0 }
    body { font: 650 132px/1 Name; letter-spacing: -2px; color: ${color} }
    svg { width: 216px }
  </style>${logo}<span style="margin-top: -12px">Zezar</span>`);
  await page.evaluate('document.fonts.ready');
  return page.screenshot({ omitBackground: true });
}

async function makeIco() {
  /** @type {{ module: typeof import('../core/shell/desktop/pictures/icoFile') }} */
  const { module } = await runnerImport(inProject('core/shell/desktop/pictures/icoFile.ts'));
  const pictures = [];
  for (const size of ICO_SIZES) {
    const png = await draw(size);
    pictures.push({ getSize: () => ({ width: size, height: size }), toPng: () => png });
  }
  return module.writeIco(pictures);
}
