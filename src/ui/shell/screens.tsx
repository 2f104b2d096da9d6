import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';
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

const screens = Object.values(files).flat().map(known);

interface Known extends ScreenRoute {
  within: NonNullable<ScreenRoute['within']>;
  /** Once it is there. */
  screen?: ComponentType;
  lazyScreen: ComponentType;
}

function known(route: ScreenRoute): Known {
  const load = async () => {
    const module = await route.load();
    entry.screen = module.default;
    return module;
  };
  const entry: Known = { ...route, load, within: route.within ?? 'window', lazyScreen: lazy(load) };
  return entry;
}

/** A lazy component begins with its placeholder, which React leaves there for 0.3 seconds even if all is there. */
function Screen({ of: { screen, lazyScreen } }: { of: Known }) {
  const [Shown] = useState(() => screen ?? lazyScreen);
  return <Shown />;
}

const screensWithin = (place: ScreenRoute['within']) => screens.filter(({ within }) => within === place);

/** The screens that are registered for a place, and what stands there when the path names none of them. */
export function Screens({ within, index, notFound }: ScreensProps) {
  return (
    <Suspense fallback={<LoadingPlaceholder />}>
      <Routes>
        {index !== undefined && <Route index element={index} />}
        {screensWithin(within).map(screen => (
          <Route key={screen.path} path={screen.path} element={<Screen key={screen.path} of={screen} />} />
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
  await Promise.allSettled(onTheWay.map(({ load }) => load()));
}

/** Whether a path of the trainer, such as `getEchoCreationPath()` gives it, leads to a screen. */
export function hasTrainerScreen(path: string): boolean {
  const withoutRoot = path.replace(/^\/?[^/]+/, '');
  return screensWithin('trainer').some(route => matchPath(`/${route.path}`, withoutRoot));
}
