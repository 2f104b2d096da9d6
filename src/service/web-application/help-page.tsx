import { type ReactNode, useEffect } from 'react';
import { articles } from './help-articles.ts';
import { Link } from './link.tsx';
import { type Language, useText } from './texts.ts';

const HELP_PATH = '/help/';

export const isHelpPath = (path: string): boolean => `${path}/`.startsWith(HELP_PATH);

interface HelpPageProps {
  path: string;
  language: Language;
  children: ReactNode;
}

/** One article, or all of them where the path names none. Nobody has to be logged in. */
export function HelpPage({ path, language, children }: HelpPageProps) {
  const text = useText();
  const topic = path.slice(HELP_PATH.length);
  const article = Object.hasOwn(articles, topic) ? articles[topic]![language] : undefined;
  const title = article?.title ?? text('help');
  useEffect(() => {
    document.title = `${title} · vorn`;
  }, [title]);
  return (
    <main className="help">
      <nav aria-label={text('help')}>
        {children}
        {Object.entries(articles).map(([name, { [language]: other }]) => (
          <Link key={name} to={HELP_PATH + name} className="topic" isCurrent={name === topic}>
            {other.title}
          </Link>
        ))}
      </nav>
      <article>
        <h1>{title}</h1>
        {(article?.paragraphs ?? [text('help.text')]).map(paragraph => (
          <p key={paragraph}>{paragraph}</p>
        ))}
      </article>
    </main>
  );
}
