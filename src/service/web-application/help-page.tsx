/*
 * Shows the help: a navigation with all articles beside the one that the path names, or a general
 * text if it names none. The links between articles carry the query along, so the workspace in it
 * survives and the way back to the tests stays open. The article about the tour also offers to
 * start it.
 */
import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { ownMember } from '../../model/page/index.ts';
import { isInDesktop } from './desktop.ts';
import { articles } from './help-articles.ts';
import { Link } from './link.tsx';
import { tourPath, usePlace, workspacePath } from './routes.ts';
import { type Language, useText } from './texts.ts';

const HELP_PATH = '/help/';
const TOUR_TOPIC = 'guided-tour';

/**
 * The added slash lets "/help" match as well as "/help/snippets", while "/helpful" stays out.
 */
export const isHelpPath = (path: string): boolean => `${path}/`.startsWith(HELP_PATH);

interface HelpPageProps {
  path: string;
  language: Language;
  children: ReactNode;
}

/** One article, or all of them where the path names none. Nobody has to be logged in. */
export function HelpPage({ path, language, children }: HelpPageProps) {
  const text = useText();
  const { query, branch } = usePlace();
  const workspaceId = query.get('workspace');
  // "/help/snippets" gives "snippets", and both "/help" and "/help/" give an empty topic.
  const topic = path.slice(HELP_PATH.length);
  // Anybody can type a topic into the address, so there may be no article. Title and text then
  // fall back to the general ones.
  const article = ownMember(articles, topic)?.[language];
  const title = article?.title ?? text('help');
  useEffect(() => {
    // The document's title lies outside what React renders here, so an effect sets it again
    // whenever the article or language changes it.
    document.title = `${title} · vorn`;
  }, [title]);
  return (
    <main className="help">
      <nav aria-label={text('help')}>
        {children}
        {workspaceId && (
          <Link to={workspacePath(workspaceId, branch)} className="topic">
            <ArrowLeft size={14} aria-hidden="true" /> {text('tests')}
          </Link>
        )}
        {Object.entries(articles).map(([name, { [language]: other }]) => (
          <Link key={name} to={`${HELP_PATH}${name}?${query}`} className="topic" isCurrent={name === topic}>
            {other.title}
          </Link>
        ))}
      </nav>
      <article>
        <h1>{title}</h1>
        {(article?.paragraphs ?? [text('help.text')]).map(paragraph => (
          <p key={paragraph}>{paragraph}</p>
        ))}
        {topic === TOUR_TOPIC && <TakeTour to={workspaceId && tourPath(workspaceId, branch)} />}
      </article>
    </main>
  );
}

/** This page may stand in the person's own browser, which trains nothing. */
function TakeTour({ to }: { to: string | null }) {
  const text = useText();
  // The tour needs a workspace to open in and the desktop to train in. If either is missing, a
  // text takes the place of the link.
  if (!to || !isInDesktop()) return <p className="meta">{text('tour.where')}</p>;
  return (
    <Link to={to} className="button primary">
      {text('tour.start')}
    </Link>
  );
}
