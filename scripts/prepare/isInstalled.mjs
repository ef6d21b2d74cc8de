/**
 * What npm compares with the fields of the same names in a package's description.
 *
 * @typedef {{ os: string, cpu: string, libc?: string }} System
 */

/**
 * Whether npm has installed everything that a lock file names. Optional packages for other systems are missing by right,
 * and so is what only they need.
 *
 * @param {string} lock package-lock.json
 * @param {string} record what npm has written down about its last run, in the same form
 * @param {System} system for which it was installed
 */
export function isInstalled(lock, record, system = thisSystem()) {
  const installed = readPackages(record);
  const { '': project, ...packages } = readPackages(lock);
  const ownWishes = Object.keys(project?.optionalDependencies ?? {}).map((name) => `node_modules/${name}`);
  return Object.entries(packages).every(([place, wanted]) => {
    const found = installed[place];
    if (found) return found.integrity === wanted.integrity;
    return wanted.optional === true && !ownWishes.includes(place) && !isMadeFor(wanted, system);
  });
}

/** @returns {System} */
function thisSystem() {
  const { platform: os, arch: cpu } = process;
  if (os !== 'linux') return { os, cpu };
  const report = JSON.stringify(process.report.getReport());
  return { os, cpu, libc: report.includes('"glibcVersionRuntime"') ? 'glibc' : 'musl' };
}

/**
 * @param {Package} wanted
 * @param {System} system
 */
function isMadeFor({ os, cpu, libc }, system) {
  const isNamed = os !== undefined || cpu !== undefined;
  return isNamed && fits(os, system.os) && fits(cpu, system.cpu) && fits(libc, system.libc);
}

/**
 * @param {readonly string[] | undefined} names
 * @param {string | undefined} name
 */
function fits(names, name) {
  return names === undefined || (name !== undefined && names.includes(name));
}

/**
 * @typedef {object} Package
 * @property {string} [integrity]
 * @property {boolean} [optional]
 * @property {string[]} [os]
 * @property {string[]} [cpu]
 * @property {string[]} [libc]
 * @property {Record<string, string>} [optionalDependencies]
 */

/**
 * @param {string} text
 * @returns {Record<string, Package>}
 */
function readPackages(text) {
  return JSON.parse(text).packages;
}
