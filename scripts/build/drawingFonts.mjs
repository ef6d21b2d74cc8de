import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import { inProject } from '../paths.mjs';

const OPEN_FONT_LICENSE = 'OFL-1.1';
const UNSTATED = '字体文件未写明';

/** The fonts that the drawing component brings without their licences, by folder, as the files or their makers state them. */
const FONTS = {
  Assistant: {
    name: 'Assistant',
    version: '3.000',
    license: OPEN_FONT_LICENSE,
    repository: 'https://github.com/hafontia/Assistant',
    notice:
      "Copyright 2020 The Assistant Project Authors (https://github.com/hafontia/Assistant). Copyright 2010 The Source Sans Pro Authors (https://github.com/adobe-fonts/source-sans-pro), with Reserved Font Name 'Source'.",
  },
  Cascadia: {
    name: 'Cascadia Code',
    version: '2005.150',
    license: OPEN_FONT_LICENSE,
    notice: '© 2020 Microsoft Corporation. All Rights Reserved.',
  },
  ComicShanns: { name: 'Comic Shanns', version: '1.3.0', license: 'MIT' },
  Excalifont: {
    name: 'Excalifont',
    version: '1.000',
    license: UNSTATED,
    notice: 'Copyright (c) 2024 by Excalidraw. All rights reserved.',
  },
  Liberation: { name: 'Liberation Sans', version: '1.05', license: 'GPL-2.0 WITH Font-exception-2.0' },
  Lilita: {
    name: 'Lilita One',
    version: '1.002',
    license: OPEN_FONT_LICENSE,
    notice: 'Copyright (c) 2011 Juan Montoreano (juan@remolacha.biz), with Reserved Font Names "Lilita One"',
  },
  Nunito: {
    name: 'Nunito',
    version: '3.602',
    license: OPEN_FONT_LICENSE,
    repository: 'https://github.com/googlefonts/nunito',
    notice: 'Copyright 2014 The Nunito Project Authors (https://github.com/googlefonts/nunito)',
  },
  Virgil: {
    name: 'Virgil',
    version: '001.001',
    license: OPEN_FONT_LICENSE,
    notice: 'Copyright (c) 2011 by Your Own Font Foundry. All rights reserved.',
  },
  Xiaolai: { name: 'Xiaolai SC', version: '3.11', license: UNSTATED, notice: 'Copyright © 2020 LXGW' },
};

/** The files of the drawing component's fonts, relative to the folder. */
export function listFontFiles() {
  const component = createRequire(import.meta.url).resolve('@excalidraw/excalidraw');
  const folder = path.join(path.dirname(component), 'fonts');
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  return { folder, names: names.filter((name) => name.endsWith('.woff2')) };
}

/** Fails when an update of the drawing component has brought or dropped a font. */
export function listFontLicenses() {
  const brought = new Set(listFontFiles().names.map((name) => name.split(path.sep)[0]));
  const unknown = [...brought].filter((folder) => !Object.hasOwn(FONTS, folder ?? ''));
  if (unknown.length > 0 || brought.size < Object.keys(FONTS).length) {
    throw new Error(`The drawing component brings other fonts now: see drawingFonts.mjs (${[...brought]})`);
  }
  return Object.entries(FONTS).map(([folder, font]) => {
    const { notice = '', ...shown } = /** @type {typeof font & { notice?: string }} */ (font);
    return { ...shown, text: [notice, readText(folder, font.license)].filter(Boolean).join('\n\n') };
  });
}

/**
 * @param {string} folder
 * @param {string} license
 */
function readText(folder, license) {
  if (license === UNSTATED) return '字体文件没有写明许可证。';
  if (license !== OPEN_FONT_LICENSE) {
    return readFileSync(inProject('scripts', 'build', 'fontLicenses', `${folder}.txt`), 'utf8').trim();
  }
  // Another font's package brings the same text below its own notice.
  const other = readFileSync(inProject('node_modules', '@fontsource', 'stix-two-math', 'LICENSE'), 'utf8');
  return other.slice(other.indexOf('This Font Software is licensed')).trim();
}
