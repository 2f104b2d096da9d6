import { type ComponentType, lazy, Suspense, useState } from 'react';

interface Code<Props> {
  /** Once it is there. */
  component?: ComponentType<Props>;
  lazyComponent: ComponentType<Props>;
}

/**
 * A component that the first sight of a window does not need. `fetch` brings its code ahead; whoever needs it before
 * that sees nothing in its place for a moment.
 */
export function later<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const fetch = async () => {
    code.component ??= await load();
    return { default: code.component };
  };
  const code: Code<Props> = { lazyComponent: lazy(fetch) as unknown as ComponentType<Props> };
  return Object.assign((props: Props) => <Later code={code} props={props} />, { fetch });
}

function Later<Props extends object>({ code, props }: { code: Code<Props>; props: Props }) {
  // React would leave the gap for 0.3 seconds even if all is there.
  const [Shown] = useState(() => code.component ?? code.lazyComponent);
  return (
    <Suspense>
      <Shown {...props} />
    </Suspense>
  );
}
