import { join } from 'node:path';

/** Browsers connect to no port of this number. */
export const nowhere = '127.0.0.1:9';

/** Most of them ask the browser's maker for something, which companies with strict networks notice. */
export const unwantedFeatures = [
  // Pages under test often come from this machine or its network.
  'LocalNetworkAccessChecks',
  'AutofillServerCommunication',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationGuideModelDownloading',
  'OptimizationHints',
  'OptimizationHintsFetching',
];

const accountServer = { urls: { gaia_url: { url: `http://${nowhere}` } } };

/**
 * How each browser of the application starts, without a question to its maker. None of these flags is one that Chrome
 * warns of in a bar above every page.
 */
export const commonFlags = [
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-component-update',
  `--component-updater=url-source=http://${nowhere}/`,
  `--gaia-config-contents=${JSON.stringify(accountServer)}`,
  `--disable-features=${unwantedFeatures.join(',')}`,
  // As root the browser starts only without its sandbox, and would say so in every window.
  ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
];

/** For what the browser has no flag that works. */
export const commonPreferences = {
  // Offers to translate a page or to keep a password would cover it.
  translate: { enabled: false },
  credentials_enable_service: false,
  // Each new profile would fetch a dictionary from the browser's maker.
  browser: { enable_spellchecking: false },
  spellcheck: { dictionary: '', dictionaries: [] },
  // The browser's own viewer shows nothing in frames that can't leave their window, and tests need to know which file they got.
  plugins: { always_open_pdf_externally: true },
};

export const crashReports = 'Crash Reports';

/** What a crashed page had in its memory stays in this profile. Without a word it would go to the person's own. */
export const environmentFor = (profile: string): NodeJS.ProcessEnv => ({
  ...process.env,
  BREAKPAD_DUMP_LOCATION: join(profile, crashReports),
});
