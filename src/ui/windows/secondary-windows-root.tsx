import { PathNotFound } from '../shell/path-not-found.tsx';
import { Screens } from '../shell/screens.tsx';

/** The windows beside the trainer's, each a route below "/main". */
function SecondaryWindowsRoot() {
  return <Screens within="main" notFound={<PathNotFound shouldDestroyWindow />} />;
}

export { SecondaryWindowsRoot as default, SecondaryWindowsRoot as MaterialMain };
