import type { ComponentType, ReactNode } from 'react';
import styles from './gallery.module.css';

const files = import.meta.glob<ComponentType>(
  ['./sections/*.tsx', '../../**/samples.tsx', '../../../mobile/**/samples.tsx'],
  {
    eager: true,
    import: 'default',
  },
);

export const sections = Object.entries(files).map(([path, Section]) => ({
  name: /([^/]+?)(\/samples)?\.tsx$/.exec(path)![1]!,
  Section,
}));

/** Outside of the application there is no main process to talk to. */
window.desktopApi ??= {
  initialAppLanguage: 'en',
  send: () => {},
  sendSync: () => '{}',
  invoke: async () => undefined,
  on: () => {},
};

/** Every widget in its states, to look at and to check. Other folders of the local pages add a `samples.tsx`. */
export function Gallery({ only }: { only?: string | null }) {
  return (
    <main className={styles.gallery}>
      <h1>The kit</h1>
      {sections
        .filter(({ name }) => !only || name === only)
        .map(({ name, Section }) => (
          <section key={name} aria-labelledby={name}>
            <h2 id={name}>{name}</h2>
            <Section />
          </section>
        ))}
    </main>
  );
}

/** One state, or a few that belong together. */
export const Sample = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className={styles.sample}>
    <p className={styles.title}>{title}</p>
    <div className={styles.row}>{children}</div>
  </div>
);
