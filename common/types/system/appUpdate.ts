/** Who updates the program: the store, or the user with a download. */
export type Distribution = 'microsoft-store' | 'direct';

/** The only pages of the system that a page may open. */
export type SystemPage = 'store-updates' | 'startup-apps';

export interface AppUpdate {
  readonly currentVersion: string;
  /** "" after a failure. */
  readonly latestVersion: string;
  readonly hasUpdate: boolean;
  readonly managedByStore?: true;
  readonly downloadUrl: string;
  /** As the release feed writes it, or "". */
  readonly publishedAt: string;
  /** Who gave the answer. */
  readonly source: 'microsoft-store' | 'github-api' | 'github-release-page';
}

/** A failure still tells the running version. */
export type AppUpdateCheck =
  | { readonly success: true; readonly data: AppUpdate; readonly error?: undefined }
  | { readonly success: false; readonly data: AppUpdate; readonly error: string };
