/** The way out of the core's requests. */
export interface ProxyConfig {
  readonly enabled: boolean;
  /** "http" in most cases; the first part of the proxy's address. */
  readonly protocol: string;
  readonly host: string;
  readonly port: string;
}

export interface ProxyTestResult {
  /** Milliseconds. */
  readonly latency: number;
  readonly message: string;
}
