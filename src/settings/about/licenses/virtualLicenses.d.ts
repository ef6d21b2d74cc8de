/** Written by scripts/build/licenseList.mjs while the pages are built. */
declare module 'virtual:licenses' {
  export const packages: readonly import('./licenseList').LicensedPackage[];
}
