import { readFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { inProject } from '../paths.mjs';
import { DRAWING_CHINESE } from './drawingChinese.mjs';
import { listFontFiles } from './drawingFonts.mjs';

/** @typedef {import('vite').Plugin} Plugin */

/** On the pages' own origin. */
const DRAWING_ASSETS_PATH = '/drawing/';
const COMPONENT_SCRIPT = /@excalidraw[\\/]excalidraw[\\/]dist[\\/].*\.js/;
const CHINESE_TEXTS = /@excalidraw[\\/]excalidraw[\\/]dist[\\/]\w+[\\/]locales[\\/]zh-CN.*\.js/;
const KEPT_HANDLES = /(\w+)\.version\s*===\s*\w+\.version\s*&&\s*\1\.zoom\s*===\s*\w+\.zoom\.value/;
const NEAR_LINK = /=\s*15\s*\/\s*\w+\.zoom\.value;\s*if\s*\(/;
const NARROW_MENU = /\w+\.editor\.isMobile\s*\?\s*void 0\s*:(?=\s*\(\)\s*=>\s*\w+\(\{\s*openMenu)/;
const OUTSIDE_ADDRESS = /("ASSETS_FALLBACK_URL",\s*)`https:\/\/esm\.sh\/.*?\/dist\/prod\/`/;

/**
 * Lets the drawing component work without a network: its fonts come with the pages, and it looks nowhere else. And has it speak
 * the program's languages.
 *
 * @returns {Plugin[]}
 */
export function drawingAssets() {
  return [
    bringFonts(),
    ...changeComponent().map((plugin) => ({ ...plugin, apply: /** @type {const} */ ('build') })),
    shareConverter(),
  ];
}

/**
 * By itself the component would bring a second Mermaid, and run it in the page, where a diagram can fetch what it names.
 *
 * @returns {Plugin}
 */
function shareConverter() {
  const ours = inProject('src', 'utils', 'diagrams', 'mermaid', 'converterForComponent.ts');
  return {
    name: 'drawing-converter',
    apply: 'build',
    enforce: 'pre',
    resolveId: {
      filter: { id: /^@excalidraw\/mermaid-to-excalidraw$/ },
      handler: (_source, importer = '') => (COMPONENT_SCRIPT.test(importer) ? ours : null),
    },
  };
}

/** @returns {Plugin} */
function bringFonts() {
  return {
    name: 'drawing-fonts',
    // In development the packages are bundled beforehand, by plugins of their own.
    config: () => ({
      optimizeDeps: {
        // The search for packages doesn't look into the script of Mermaid's frame, and a late find reloads the page.
        include: ['@excalidraw/mermaid-to-excalidraw'],
        rolldownOptions: { plugins: changeComponent() },
      },
    }),
    configureServer(server) {
      const fonts = listFonts();
      server.middlewares.use((request, response, next) => {
        const file = fonts.get(request.url ?? '');
        if (file) response.setHeader('Content-Type', 'font/woff2').end(readFileSync(file));
        else next();
      });
    },
    generateBundle() {
      for (const [address, file] of listFonts()) {
        this.emitFile({ type: 'asset', fileName: address.slice(1), source: readFileSync(file) });
      }
    },
  };
}

/** The files by their address in the pages. */
function listFonts() {
  const { folder, names } = listFontFiles();
  return new Map(
    names.map((name) => [
      `${DRAWING_ASSETS_PATH}fonts/${name.replaceAll(path.sep, '/')}`,
      path.join(folder, name),
    ]),
  );
}

const changeComponent = () => [
  keepFontsAtHome(),
  placeArrowHandles(),
  fitBesideProperties(),
  keepPointedLink(),
  closeNarrowMenu(),
  nameEmptyPage(),
  nameFrames(),
  completeChinese(),
];

/** Whatever folder it is given, the component adds an outside address to each font. Ours takes that address's place. */
const keepFontsAtHome = () =>
  mendComponent('drawing-fonts-at-home', OUTSIDE_ADDRESS, `$1location.origin+"${DRAWING_ASSETS_PATH}"`);

/** By itself the component takes an arrow for the last one if both were changed as often, and draws its handle over there. */
const placeArrowHandles = () => mendComponent('drawing-arrow-handles', KEPT_HANDLES, 'false');

/** The component shows shapes to the right of their properties, out of sight where `PanelPlacement` has moved these aside for them. */
const fitBesideProperties = () =>
  mendComponent('drawing-properties', /"\.App-menu__left"/, "'.App-menu__left:not([style*=--board-panel])'");

/** By itself the component looks for a shape's link too far up and left, unless the board fills the window, and hides it under the pointer. */
const keepPointedLink = () =>
  mendComponent(
    'drawing-pointed-link',
    NEAR_LINK,
    '$&document.querySelector(".excalidraw-hyperlinkContainer:hover")||',
  );

/** By itself the component's menu takes Escape in the narrow layout, too, but closes by it only in the wide one. */
const closeNarrowMenu = () => mendComponent('drawing-narrow-menu', NARROW_MENU, '');

/** What the component writes on a web page that has no address yet. The spaces keep it small: the letters are counted for its size. */
const nameEmptyPage = () =>
  mendComponent(
    'drawing-empty-page',
    /"Empty Web-Embed"/,
    '(document.documentElement.lang==="zh-CN"?"      空白网页      ":"Empty web page")',
  );

/** What the component writes above a frame without a name. */
const nameFrames = () =>
  mendComponent(
    'drawing-frame-name',
    /"Frame"(?=\s*:\s*"AI Frame")/,
    '(document.documentElement.lang==="zh-CN"?"画框":"Frame")',
  );

/**
 * @param {string} name
 * @param {RegExp} pattern
 * @param {string} replacement
 */
function mendComponent(name, pattern, replacement) {
  let hasComponent = false;
  let isMended = false;
  return {
    name,
    transform: {
      filter: { id: COMPONENT_SCRIPT },
      /** @param {string} code */
      handler(code) {
        hasComponent = true;
        if (!pattern.test(code)) return null;
        isMended = true;
        return { code: code.replace(pattern, replacement), map: null };
      },
    },
    generateBundle() {
      if (hasComponent && !isMended) {
        throw new Error(
          `The drawing component is written in another way now: see ${name} in drawingAssets.mjs`,
        );
      }
    },
  };
}

/** The file of its Chinese exports a group of texts under each name. */
function completeChinese() {
  return {
    name: 'drawing-chinese',
    transform: {
      filter: { id: CHINESE_TEXTS },
      /**
       * @param {string} _code
       * @param {string} id
       */
      async handler(_code, id) {
        const { default: texts } = await import(pathToFileURL(id).href);
        const groups = Object.entries(addTexts(texts, DRAWING_CHINESE));
        const code = groups.map(([name, group]) => `export const ${name} = ${JSON.stringify(group)};`);
        return { code: code.join('\n'), map: null };
      },
    },
  };
}

/**
 * @typedef {{ readonly [name: string]: string | Texts }} Texts
 * @param {Texts} texts
 * @param {Texts} missing
 * @returns {Texts}
 */
function addTexts(texts, missing) {
  const added = Object.entries(missing).map(([name, value]) => {
    const own = texts[name] ?? {};
    return [name, typeof value === 'string' || typeof own === 'string' ? value : addTexts(own, value)];
  });
  return { ...texts, ...Object.fromEntries(added) };
}
