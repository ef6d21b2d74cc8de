/**
 * Ends the process with one plain sentence when Node.js is too old for the program and its tools. It must be readable
 * for those old versions too: no imports and no recent syntax here, and whoever calls it loads the rest afterwards.
 */
export function requireNode() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  // With these came `require` for ES modules, by which some packages load others.
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  console.error(
    `Zezar needs Node.js 22.12 or newer, or 20 from 20.19 on, and this is ${process.version}: https://nodejs.org`,
  );
  process.exit(1);
}
