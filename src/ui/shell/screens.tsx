import { lazy, type ReactNode, Suspense } from 'react';
import { matchPath, Route, Routes } from 'react-router';
import { LoadingPlaceholder } from './loading-placeholder.tsx';
import type { Route as ScreenRoute } from './route.ts';

const files = import.meta.glob<ScreenRoute | ScreenRoute[]>(
  ['../**/*.route.{ts,tsx}', '../../mobile/**/*.route.{ts,tsx}'],
  {
    eager: true,
    import: 'default',
  },
);

type Module = Awaited<ReturnType<ScreenRoute['load']>>;

/**
 * A screen that has been fetched is there at once. React would see a promise as a wait, and a placeholder, once
 * shown, stays for 0.3 seconds.
 */
function fetchedOnce({ load }: ScreenRoute) {
  let module: Module | undefined;
  const fetch = async () => {
    module ??= await load();
    return module;
  };
  const Screen = lazy(() => (module ? ({ then: done => done!(module!) } as Promise<Module>) : fetch()));
  return { fetch, Screen };
}

const screens = Object.values(files)
  .flat()
  .map(route => ({ ...route, within: route.within ?? 'window', ...fetchedOnce(route) }));

const screensWithin = (place: ScreenRoute['within']) => screens.filter(({ within }) => within === place);

/** The screens that are registered for a place, and what stands there when the path names none of them. */
export function Screens({ within, index, notFound }: ScreensProps) {
  return (
    <Suspense fallback={<LoadingPlaceholder />}>
      <Routes>
        {index !== undefined && <Route index element={index} />}
        {screensWithin(within).map(({ path, Screen }) => (
          <Route key={path} path={path} element={<Screen />} />
        ))}
        <Route path="*" element={notFound} />
      </Routes>
    </Suspense>
  );
}

interface ScreensProps {
  within: NonNullable<ScreenRoute['within']>;
  index?: ReactNode;
  notFound: ReactNode;
}

/** Loads what the path leads to, while the rest of the window comes to be. */
export async function fetchScreens(path: string): Promise<void> {
  const [, root, inner] = /^\/?([^/]+)(.*)$/.exec(path) ?? [];
  const onTheWay = screens.filter(({ within, path: pattern }) =>
    within === 'window'
      ? matchPath(`/${pattern}`, path)
      : within === root && matchPath(`/${pattern}`, inner ?? ''),
  );
  // Whoever shows a screen that did not come asks again, and hears why.
  await Promise.allSettled(onTheWay.map(({ fetch }) => fetch()));
}

/** Whether a path of the trainer, such as `getEchoCreationPath()` gives it, leads to a screen. */
export function hasTrainerScreen(path: string): boolean {
  const withoutRoot = path.replace(/^\/?[^/]+/, '');
  return screensWithin('trainer').some(route => matchPath(`/${route.path}`, withoutRoot));
}
