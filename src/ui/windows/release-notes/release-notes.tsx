/*
 * Lists the versions of the changelog, each with its date, its marks and its entries by kind. For
 * Japanese, translated records are laid over the English ones, and each replaces the whole record
 * of its version. A version that both have keeps its place from the English list. Nothing is
 * sorted here, so the page follows the order of the changelog itself.
 */
import notesInJapanese from '../../../../resources/release-notes.ja.json';
import {
  type Changelog,
  RAZAREVO_CHANGELOG,
  ReleasePriority,
  type ReleaseRecord,
} from '../../../shell/channels/release-notes.ts';
import { Icon } from '../../kit/icon.tsx';
import { i18n } from '../../shell/texts/i18n.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './release-notes.module.css';

/**
 * The order of the sections on the page. Each word is a field of the release and also the end of a
 * text key: `fixed` has its heading under `release.notes.fixed`. A kind that a release lacks is
 * left out, heading and all.
 */
const kinds = ['added', 'changed', 'deprecated', 'removed', 'fixed', 'security'] as const;

/** A version without notes in the user's language is told of in English. */
const changelogIn = (language: string): Changelog =>
  language === 'ja' ? { ...RAZAREVO_CHANGELOG, ...(notesInJapanese as Changelog) } : RAZAREVO_CHANGELOG;

/** What each version brought, the newest first. */
export default function ReleaseNotes() {
  const text = useText();
  return (
    <main className={styles.page}>
      <h1>
        <span className={styles.logo} aria-hidden="true">
          v
        </span>
        {text('release.notes.title')}
      </h1>
      {Object.entries(changelogIn(i18n.language)).map(([version, release]) => (
        <Release key={version} version={version} release={release} />
      ))}
    </main>
  );
}

function Release({ version, release }: { version: string; release: ReleaseRecord }) {
  const text = useText();
  // Compared letter for letter with the key of the changelog, so `1.2.0` would not match `v1.2.0`.
  const isCurrent = version === window.__vorn_envConfig.version;
  return (
    <section>
      <header className={styles.version}>
        <h2>{version}</h2>
        <time dateTime={release.releaseDate}>{release.releaseDate}</time>
        {isCurrent && (
          <span className={styles.current}>
            <Icon name="check" size="xs" ariaLabel="" /> {text('release.notes.current')}
          </span>
        )}
        {release.priority === ReleasePriority.HIGH && (
          <span className={styles.urgent}>
            <Icon name="warning" size="xs" ariaLabel="" /> {text('release.notes.urgent')}
          </span>
        )}
      </header>
      {kinds.map(
        kind =>
          release[kind] && (
            <div key={kind}>
              <h3>{text(`release.notes.${kind}`)}</h3>
              <ul>
                {release[kind].map(entry => (
                  <li key={entry}>{entry}</li>
                ))}
              </ul>
            </div>
          ),
      )}
    </section>
  );
}
