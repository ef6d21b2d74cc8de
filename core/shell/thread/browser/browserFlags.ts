import { PAGE_HOST } from '../../../../common/addresses';

interface BrowserOptions {
  readonly profileFolder: string;
  /** Where the core serves the pages. */
  readonly port: number;
  readonly isHeadless: boolean;
  readonly debuggingPort?: number;
  readonly locale?: string;
  /** Of the display; the browser's own guess can differ from what the window system goes by. */
  readonly scaleFactor?: number;
}

interface Computer {
  readonly platform: string;
  readonly isRoot: boolean;
  readonly hasX11: boolean;
}

/** Nobody listens there. */
const NOWHERE = 'http://127.0.0.1:9/';

/** Nothing of a browser shows, and nothing is sent that the user did not ask for. */
const quiet = [
  '--no-first-run',
  '--no-default-browser-check',
  // Otherwise the browser looks for the system's keyring, which may ask for a password.
  '--password-store=basic',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  `--component-updater=url-source=${NOWHERE}`,
  `--gaia-url=${NOWHERE}`,
];

/** On Windows a browser may start itself anew, mostly to drop an administrator's rights. That one has no pipe. */
const neverAnew = ['--do-not-de-elevate', '--edge-skip-compat-layer-relaunch'];

/** What stands last only gathers statistics, and wakes a thread in every process for them. */
const unwantedFeatures = [
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'AutofillServerCommunication',
  'EnableHangWatcher',
];

/** Under Windows these can leave a window blank that the program has hidden or made see-through. */
const unwantedWindowsFeatures = ['CalculateNativeWinOcclusion', 'RemoveRedirectionBitmap'];

/** Hidden windows go on at full speed. */
const alwaysAwake = [
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
];

const thisComputer: Computer = {
  platform: process.platform,
  isRoot: process.getuid?.() === 0,
  hasX11: Boolean(process.env.DISPLAY),
};

/** For the browser that shows the windows, and for each further start that opens one in it. */
export function windowBrowserFlags(options: BrowserOptions, computer = thisComputer): string[] {
  const { port, isHeadless, debuggingPort, locale, scaleFactor } = options;
  return [
    ...commonFlags(options.profileFolder, computer),
    ...alwaysAwake,
    // A process for each widget. In a shared one, a widget's endless loop stops all the others.
    '--enable-features=IsolateSandboxedIframes:grouping/per-document',
    // Lets a widget's frame be denied the focus until the user has clicked into it.
    '--enable-blink-features=BlockingFocusWithoutUserActivation',
    `--host-resolver-rules=MAP ${PAGE_HOST} 127.0.0.1:${port}`,
    // Without it each window warns about the line above.
    '--test-type',
    ...(isHeadless ? ['--headless=new'] : []),
    ...(computer.platform === 'linux' && computer.hasX11 && !isHeadless ? ['--ozone-platform=x11'] : []),
    ...(locale === undefined ? [] : [`--accept-lang=${locale}`]),
    ...(scaleFactor === undefined ? [] : [`--force-device-scale-factor=${scaleFactor}`]),
    ...(debuggingPort === undefined ? [] : [`--remote-debugging-port=${debuggingPort}`]),
  ];
}

/** For the browser that turns documents into files. */
export function exportBrowserFlags(profileFolder: string, computer = thisComputer): string[] {
  // With graphics acceleration a long picture silently repeats its beginning from about 16,000 pixels on.
  return [...commonFlags(profileFolder, computer), '--headless=new', '--hide-scrollbars', '--disable-gpu'];
}

function commonFlags(profileFolder: string, { platform, isRoot }: Computer): string[] {
  const disabled = [...unwantedFeatures, ...(platform === 'win32' ? unwantedWindowsFeatures : [])];
  return [
    `--user-data-dir=${profileFolder}`,
    ...quiet,
    ...(platform === 'win32' ? neverAnew : []),
    // In one list: a second would replace it.
    `--disable-features=${disabled}`,
    ...(platform === 'darwin' ? ['--use-mock-keychain'] : []),
    // For root it does not start otherwise. Everybody else keeps the sandbox.
    ...(platform === 'linux' && isRoot ? ['--no-sandbox'] : []),
  ];
}
