import type { LicensedPackage } from './licenseList';

/** The texts are large: they are a module of their own, which nothing else loads. */
export async function loadLicensePackages(): Promise<readonly LicensedPackage[]> {
  return (await import('virtual:licenses')).packages;
}
