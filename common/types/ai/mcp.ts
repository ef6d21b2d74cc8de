/** The stand-alone MCP server on this computer. */
export type McpInstallInfo =
  | {
      readonly installed: true;
      /** "unknown" when the installation does not tell. */
      readonly version: string;
      readonly size: number | null;
      readonly path: string;
    }
  | { readonly installed: false; readonly version: null; readonly size: null; readonly path: null };

/** What is known of the server before it is installed. */
export interface McpPackageInfo {
  /** In bytes. */
  readonly size: number;
  /** The program that runs the launcher: the native libraries fit only the Node.js that they came with. */
  readonly command: string;
  /** The launcher's file name. */
  readonly launcher: string;
}

export type McpInstallProgress =
  | {
      readonly status: 'downloading';
      readonly percent: number;
      /** Bytes, as `total`. */
      readonly downloaded: number;
      readonly total: number;
    }
  | {
      readonly status: 'retrying';
      readonly percent: number;
      /** The attempt that has just failed. */
      readonly attempt: number;
      readonly maxRetries: number;
      readonly error: string;
    }
  | { readonly status: 'extracting'; readonly percent: number };
