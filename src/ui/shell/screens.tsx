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

const screens = Object.values(files)
  .flat()
  .map(route => ({
    ...route,
    within: route.within ?? 'window',
    Screen: lazy(route.load),
  }));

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

/** Begins to load what the path leads to, while the rest of the window comes to be. */
export function fetchScreens(path: string): void {
  const [, root, inner] = /^\/?([^/]+)(.*)$/.exec(path) ?? [];
  for (const { within, path: pattern, load } of screens) {
    const isOnTheWay =
      within === 'window'
        ? matchPath(`/${pattern}`, path)
        : within === root && matchPath(`/${pattern}`, inner ?? '');
    // Whoever shows the screen asks again, and hears why it is not there.
    if (isOnTheWay) load().catch(() => {});
  }
}

/** Whether a path of the trainer, such as `getEchoCreationPath()` gives it, leads to a screen. */
export function hasTrainerScreen(path: string): boolean {
  const withoutRoot = path.replace(/^\/?[^/]+/, '');
  return screensWithin('trainer').some(route => matchPath(`/${route.path}`, withoutRoot));
}
