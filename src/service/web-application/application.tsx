/*
 * Draws the web application: the path and the state of the log-in decide which page is shown. One
 * session outside the components holds the tokens, and components follow it by subscription. Once
 * somebody is logged in, the person and the workspaces are loaded, then the open branches of the
 * chosen workspace. The choice itself lives in the address, so the selects only navigate, and
 * effects pass the place on to the desktop and to `localStorage`.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { authCodeLink, DESKTOP_CODE_PATH, VornAppAction } from '../../shell/channels/web-application.ts';
import { loadSentences } from '../../ui/trainer/steps/sentence-language.ts';
import { isInDesktop, tellDesktop } from './desktop.ts';
import { HelpPage, isHelpPath } from './help-page.tsx';
import { Link } from './link.tsx';
import { LogOut } from './log-out.tsx';
import { type Person, read, type Workspace } from './records.ts';
import { helpPath, navigate, usePlace, workspacePath } from './routes.ts';
import { Session } from './session.ts';
import { type Language, LanguageContext, languages, preferredLanguage, useText } from './texts.ts';
import { WorkspacePage } from './workspace-page.tsx';

const session = new Session();
/**
 * These functions stand outside the component so that they stay the same from one drawing to the
 * next. A new `followSession` each time would make React subscribe again.
 */
const followSession = (changed: () => void) => session.onChange(changed);
/**
 * Gives a yes or no instead of the tokens, so renewed tokens alone don't draw the page again.
 */
const hasTokens = () => session.tokens !== undefined;
const isAwaited = () => session.isAwaited;

export function Application() {
  const [language, setLanguage] = useState(preferredLanguage);
  // The desktop may log in while the page is drawn for the first time.
  const isLoggedIn = useSyncExternalStore(followSession, hasTokens);
  const isLogInAwaited = useSyncExternalStore(followSession, isAwaited);
  const { path, query } = usePlace();

  // Runs after the first drawing too, so the desktop learns the language even if nobody changes
  // it.
  useEffect(() => {
    document.documentElement.lang = language;
    if (isInDesktop()) tellDesktop(VornAppAction.SET_LOCALE, { locale: language });
  }, [language]);

  function chooseLanguage(locale: Language) {
    localStorage.setItem('vorn.language', locale);
    // The page changes its language only when the sentences are loaded, so it doesn't ask for
    // sentences that aren't there yet. The choice is stored before that and holds for the next
    // visit.
    void loadSentences(locale).then(() => setLanguage(locale));
  }

  // The order matters. Help and the two answer pages come before the question of the log-in, so
  // they open for anybody. `isLogInAwaited` keeps the log-in page from flashing up while tokens
  // may still arrive.
  return (
    <LanguageContext.Provider value={language}>
      {isHelpPath(path) ? (
        <HelpPage path={path} language={language}>
          <LanguageChoice language={language} onLanguage={chooseLanguage} />
        </HelpPage>
      ) : path === DESKTOP_CODE_PATH ? (
        <ToDesktop answer={query} />
      ) : path === '/logged-in' ? (
        <LoggedIn answer={query} />
      ) : isLoggedIn ? (
        <Workspaces language={language} onLanguage={chooseLanguage} />
      ) : isLogInAwaited ? (
        <Loading />
      ) : (
        <LogIn language={language} onLanguage={chooseLanguage} />
      )}
    </LanguageContext.Provider>
  );
}

interface LanguageProps {
  language: Language;
  onLanguage: (language: Language) => void;
}

function LanguageChoice({ language, onLanguage }: LanguageProps) {
  const text = useText();
  return (
    <select
      className="pill"
      aria-label={text('language')}
      value={language}
      onChange={event => onLanguage(event.target.value as Language)}
    >
      {Object.entries(languages).map(([value, name]) => (
        <option key={value} value={value}>
          {name}
        </option>
      ))}
    </select>
  );
}

/**
 * The language properties may be missing, as they are after a failed answer; then there is no
 * choice of language. `afterFailure` only sets the first state, and a failed attempt sets it
 * later.
 */
function LogIn({ afterFailure = false, ...language }: Partial<LanguageProps> & { afterFailure?: boolean }) {
  const text = useText();
  const [hasFailed, setFailed] = useState(afterFailure);
  return (
    <main className="log-in">
      <Logo />
      <h1>{text('login.title')}</h1>
      <p>{text('login.text')}</p>
      {hasFailed && (
        <p className="notice bad" role="alert">
          {text('login.failed')}
        </p>
      )}
      <button type="button" className="primary" onClick={() => session.logIn().catch(() => setFailed(true))}>
        {text('login.button')}
      </button>
      {language.language && language.onLanguage && (
        <LanguageChoice language={language.language} onLanguage={language.onLanguage} />
      )}
    </main>
  );
}

/** The identity provider's answer to a log-in that the desktop began goes on to the desktop. */
function ToDesktop({ answer }: { answer: URLSearchParams }) {
  const text = useText();
  const link = authCodeLink(answer);
  // Opens the desktop by itself when the page appears. The link below does the same by hand, for
  // when the browser held the first attempt back.
  useEffect(() => window.location.assign(link), [link]);
  // Nobody is logged in before the desktop has the answer, and the browser may ask about that first.
  const outcome = answer.has('code') ? 'login.done' : 'login.refused';
  return (
    <main className="log-in">
      <Logo />
      <h1>{text(outcome)}</h1>
      <p>{text(`${outcome}.text`)}</p>
      <a className="button primary" href={link}>
        {text('login.open')}
      </a>
    </main>
  );
}

function LoggedIn({ answer }: { answer: URLSearchParams }) {
  const [hasFailed, setFailed] = useState(false);
  useEffect(() => {
    // A log-in can fail in two ways, by `false` or by a rejection, and both lead to the log-in
    // page with its notice. Until then nothing is drawn.
    session.complete(answer).then(
      succeeded => (succeeded ? navigate('/') : setFailed(true)),
      () => setFailed(true),
    );
  }, [answer]);
  return hasFailed ? <LogIn afterFailure /> : null;
}

/**
 * Holds a JSON pair of workspace id and branch, such as `["w1","master"]`.
 */
const lastPlaceKey = 'vorn.place';
const placeIsOpen = () => window.location.pathname === '/';

/** Whoever comes back finds the tests that they have left, as long as there is that branch. */
async function findLastPlace(workspaces: readonly Workspace[]): Promise<string | undefined> {
  // The desktop application names the place that it was closed at.
  const query = new URLSearchParams(window.location.search);
  const kept = localStorage.getItem(lastPlaceKey);
  // What this browser has kept wins over what the desktop names in the query.
  const [id, branch] = kept ? JSON.parse(kept) : [query.get('last'), query.get('lastBranch')];
  // The person may have lost the workspace since, or nothing was kept at all. Either way the start
  // page stays.
  if (!workspaces.some(workspace => workspace.id === id)) return undefined;
  // A failure here counts as no branches: the last place is a convenience and must not keep the
  // workspaces from loading.
  const branches = await openBranches(id).catch(() => []);
  return branches.some(({ name }) => name === branch) ? workspacePath(id, branch) : undefined;
}

async function openBranches(workspaceId: string): Promise<{ name: string }[]> {
  const query = new URLSearchParams({ workspace_id: workspaceId, status: 'open' });
  return (await read<{ branches: { name: string }[] }>(session, `/branch?${query}`)).branches;
}

function Workspaces({ language, onLanguage }: LanguageProps) {
  const text = useText();
  const place = usePlace();
  const [person, setPerson] = useState<Person>();
  const [workspaces, setWorkspaces] = useState<Workspace[]>([]);
  const [branches, setBranches] = useState<{ name: string }[]>([]);
  const [hasFailed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  // Falls back to the first workspace when the address names none or an unknown one. It is
  // undefined until the workspaces are loaded.
  const workspace = workspaces.find(({ id }) => id === place.workspaceId) ?? workspaces[0];
  const workspaceId = workspace?.id;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new attempt loads again
  useEffect(() => {
    async function load() {
      const self = await read<Person>(session, '/self');
      const { organizations } = await read<{ organizations: Workspace[] }>(
        session,
        `/users/${encodeURIComponent(self.id)}/organizations`,
      );
      // Asked twice, because finding the place takes requests: whoever has gone elsewhere
      // meanwhile is not pulled away. Navigating before the workspaces are set avoids showing the
      // first workspace for a moment.
      const last = placeIsOpen() && (await findLastPlace(organizations));
      if (last && placeIsOpen()) navigate(last);
      setPerson(self);
      setWorkspaces(organizations);
      setFailed(false);
    }
    // Any failed request leads to the page with the retry button, which raises `attempt` and so
    // runs this effect again.
    load().catch(() => setFailed(true));
  }, [attempt]);

  useEffect(() => {
    if (!workspaceId) return;
    // Turns false when the workspace changes or the page goes, so a late answer can't put the
    // branches of one workspace into the list of another.
    let isWanted = true;
    // A failed load leaves the list as it is, since the next focus tries again.
    const load = () =>
      openBranches(workspaceId).then(
        found => isWanted && setBranches(found),
        () => {},
      );
    // Empties the list at once, so the branches of the workspace just left can't be chosen in the
    // new one.
    setBranches([]);
    void load();
    // New branches come from the trainer and from colleagues, while another window is in front.
    window.addEventListener('focus', load);
    return () => {
      isWanted = false;
      window.removeEventListener('focus', load);
    };
  }, [workspaceId]);

  useEffect(() => {
    if (!workspaceId || !isInDesktop()) return;
    tellDesktop(VornAppAction.SET_CURRENT_WORKSPACE, { workspaceId, branchName: place.branch });
  }, [workspaceId, place.branch]);

  useEffect(() => {
    // The start page names no workspace and must not overwrite the place that was kept.
    if (place.workspaceId) {
      localStorage.setItem(lastPlaceKey, JSON.stringify([place.workspaceId, place.branch]));
    }
  }, [place.workspaceId, place.branch]);

  // Has to come before the check for loading: after a failed first load there is no person, and
  // the page would wait forever.
  if (hasFailed) {
    return (
      <main className="log-in">
        <Logo />
        <p role="alert">{text('service.failed')}</p>
        <button type="button" className="primary" onClick={() => setAttempt(attempt + 1)}>
          {text('retry')}
        </button>
      </main>
    );
  }
  if (!workspace || !person) return <Loading />;

  // Only the first two are shown: "one two three" gives "OT". An empty name gives undefined, which
  // `join` writes as nothing.
  const initials = person.name.split(/\s+/).map(word => word[0]?.toUpperCase());
  // The branch of the address leads the list even before the branches are loaded or when it is no
  // longer open, and the set drops its double. The `key` makes a new `WorkspacePage` for each
  // workspace, so no state is carried from one to another.
  return (
    <div className="workspace">
      <header>
        <Logo />
        <select
          className="name"
          aria-label={text('workspace')}
          value={workspace.id}
          onChange={event => navigate(workspacePath(event.target.value, 'master'))}
        >
          {workspaces.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
        <select
          className="pill"
          aria-label={text('branch')}
          value={place.branch}
          onChange={event => navigate(workspacePath(workspace.id, event.target.value))}
        >
          {[...new Set([place.branch, ...branches.map(branch => branch.name)])].map(name => (
            <option key={name}>{name}</option>
          ))}
        </select>
        <span className="grow" />
        <Link className="button quiet" to={helpPath(workspace.id, place.branch)}>
          {text('help')}
        </Link>
        <LanguageChoice language={language} onLanguage={onLanguage} />
        <span className="avatar" title={person.name}>
          {initials.slice(0, 2).join('')}
        </span>
        <LogOut session={session} />
      </header>
      <WorkspacePage
        key={workspace.id}
        session={session}
        workspace={workspace}
        place={place}
        language={language}
      />
    </div>
  );
}

function Loading() {
  const text = useText();
  return <main className="log-in waiting">{text('loading')}</main>;
}

function Logo() {
  return (
    <span className="logo" aria-hidden="true">
      v
    </span>
  );
}
