/**
 * Ends the process with one plain sentence when Node.js is too old for the program and its tools. It must be readable
 * for those old versions too: no imports and no recent syntax here, and whoever calls it loads the rest afterwards.
 */
export function requireNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > 20 || (major === 20 && minor >= 19)) return;
  console.error(`Zezar needs Node.js 20.19 or newer, and this is ${process.version}: https://nodejs.org`);
  process.exit(1);
}
