/**
 * Whether npm has installed everything that a lock file names. Packages for other systems are optional and missing
 * by right.
 *
 * @param {string} lock package-lock.json
 * @param {string} record what npm has written down about its last run, in the same form
 */
export function isInstalled(lock, record) {
  const installed = readPackages(record);
  return Object.entries(readPackages(lock)).every(([place, wanted]) => {
    if (place === '') return true; // the project itself
    const found = installed[place];
    return found ? found.integrity === wanted.integrity : wanted.optional === true;
  });
}

/**
 * @param {string} text
 * @returns {Record<string, { integrity?: string, optional?: boolean }>}
 */
function readPackages(text) {
  return JSON.parse(text).packages;
}
