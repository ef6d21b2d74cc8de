interface ReportedPlatform {
  readonly platform?: string;
  /** The newer report, which not every browser gives. */
  readonly userAgentData?: { readonly platform?: string };
}

const browser: ReportedPlatform | undefined = globalThis.navigator;

export const isMac = /mac/i.test(browser?.userAgentData?.platform || browser?.platform || '');
