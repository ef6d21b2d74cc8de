import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { inProject } from '../paths.mjs';
import { listFontLicenses } from './drawingFonts.mjs';

const MODULE = 'virtual:licenses';
const LICENSE_FILE = /^(licen[cs]e|copying|notice)\b|[-_.]licen[cs]e(\.txt|\.md)?$/i;
const SCRIPT_FILE = /\.([cm]?[jt]s|json|map)$/;

/**
 * @typedef {object} Manifest
 * @property {string} name
 * @property {string} version
 * @property {string | { type: string }} [license]
 * @property {{ type: string }[]} [licenses] how old packages say it
 * @property {string | { url?: string }} [repository]
 */

/**
 * Gives the pages the licences of all packages and fonts that come with the program, as a module.
 *
 * @returns {import('vite').Plugin}
 */
export function licenseList() {
  return {
    name: 'license-list',
    resolveId: { filter: { id: new RegExp(`^${MODULE}$`) }, handler: () => `\0${MODULE}` },
    load: {
      filter: { id: new RegExp(`${MODULE}$`) },
      handler: () =>
        `export const packages = ${JSON.stringify([...listLicenses(inProject()), ...listFontLicenses()])};`,
    },
  };
}

/**
 * The installed packages that aren't there for development only, once for each version.
 *
 * @param {string} project
 */
export function listLicenses(project) {
  /** @type {{ packages: Record<string, { dev?: boolean }> }} */
  const lock = JSON.parse(readFileSync(path.join(project, 'package-lock.json'), 'utf8'));
  const records = Object.entries(lock.packages)
    .filter(([place, { dev }]) => place !== '' && !dev)
    .map(([place]) => path.join(project, place))
    // The lock also names the packages of other systems.
    .filter((folder) => existsSync(path.join(folder, 'package.json')))
    .map(describePackage);
  return [...new Map(records.map((record) => [`${record.name}@${record.version}`, record])).values()].sort(
    (one, other) =>
      one.name.localeCompare(other.name, 'en') ||
      one.version.localeCompare(other.version, 'en', { numeric: true }),
  );
}

/** @param {string} folder */
function describePackage(folder) {
  /** @type {Manifest} */
  const manifest = JSON.parse(readFileSync(path.join(folder, 'package.json'), 'utf8'));
  const { name, version, repository } = manifest;
  const text = readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isFile() && LICENSE_FILE.test(entry.name) && !SCRIPT_FILE.test(entry.name))
    .map((entry) => readFileSync(path.join(folder, entry.name), 'utf8').trim())
    .join('\n\n');
  const address = typeof repository === 'string' ? repository : repository?.url;
  return {
    name,
    version,
    license: nameLicense(manifest),
    repository: address && toWebAddress(address),
    text,
  };
}

/** @param {Manifest} manifest */
function nameLicense({ license, licenses }) {
  if (typeof license === 'string') return license;
  return license?.type ?? licenses?.map(({ type }) => type).join(' OR ') ?? 'UNKNOWN';
}

/**
 * Manifests name their repositories for git, or in short: "owner/name".
 *
 * @param {string} address
 */
function toWebAddress(address) {
  return address
    .replace(/^(?:github:)?([\w-]+\/[\w.-]+)$/, 'https://github.com/$1')
    .replace(/^git\+/, '')
    .replace(/^(?:ssh:\/\/)?git@([^:/]+)[:/]/, 'https://$1/')
    .replace(/^git:/, 'https:')
    .replace(/\.git(#.*)?$/, '');
}
