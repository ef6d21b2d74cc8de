export const PACKAGES_BY_FILE = 'packages-by-file.json';

/**
 * Writes down which packages went into each built file. Neither its name nor its minified text tells.
 *
 * @returns {import('vite').Plugin}
 */
export function packagesByFile() {
  return {
    name: 'packages-by-file',
    generateBundle(_options, bundle) {
      const entries = Object.values(bundle).flatMap((file) =>
        file.type === 'chunk' ? [[`/${file.fileName}`, findPackages(file.moduleIds.join('\n'))]] : [],
      );
      const source = JSON.stringify(Object.fromEntries(entries));
      this.emitFile({ type: 'asset', fileName: PACKAGES_BY_FILE, source });
    },
  };
}

/**
 * The packages whose files a text names.
 *
 * @param {string} text
 */
export function findPackages(text) {
  const found = text.matchAll(/node_modules\/((?:@[\w.-]+\/)?[\w.-]+)\//g);
  return [...new Set([...found].map(([, name = '']) => name))];
}
