/** What stands at the top of the stand-alone server's package. */
export const PACKAGE = {
  launcher: 'mcp-server-launcher.js',
  libraries: 'node_modules',
  manifest: 'package.json',
} as const;
