/**
 * Defines what is known of a package and derives the two views of the list from it: groups by
 * licence, and matches for a query. Both derivations are pure and leave the input array as it is,
 * so callers can memoise them on their arguments.
 */
export interface LicensedPackage {
  readonly name: string;
  readonly version: string;
  /** As the package declares it: "MIT". */
  readonly license: string;
  readonly repository?: string;
  /** The licence file that it ships. */
  readonly text?: string;
}

export interface LicenseGroup {
  readonly license: string;
  readonly packages: readonly LicensedPackage[];
}

export const LICENSE_RESULT_LIMIT = 100;

/** The most common licence first. */
export function groupByLicense(packages: readonly LicensedPackage[]): LicenseGroup[] {
  // Ties are ordered by name: with MIT 300, ISC 20 and Apache-2.0 20, the result is MIT,
  // Apache-2.0, ISC. Sorting in place is fine here because map has already made a new array.
  return [...new Set(packages.map(({ license }) => license))]
    .map((license) => ({ license, packages: packages.filter((one) => one.license === license) }))
    .sort(
      (one, other) => other.packages.length - one.packages.length || one.license.localeCompare(other.license),
    );
}

/** Undefined where the query asks for nothing. */
export function searchPackages(packages: readonly LicensedPackage[], query: string) {
  const wanted = query.trim().toLowerCase();
  if (!wanted) return undefined;
  const matches = packages.filter(({ name, license }) =>
    [name, license].some((text) => text.toLowerCase().includes(wanted)),
  );
  // The caption gets the count before the cut: 250 matches give 100 rows and a caption that names
  // both numbers.
  return { shown: matches.slice(0, LICENSE_RESULT_LIMIT), caption: describeMatches(matches.length) };
}

function describeMatches(count: number): string {
  if (count === 0) return '没有匹配的组件';
  return count > LICENSE_RESULT_LIMIT
    ? `共 ${count} 项，显示前 ${LICENSE_RESULT_LIMIT} 项`
    : `共 ${count} 项`;
}
