import { useEffect, useMemo, useState } from 'react';
import { type BodyToShow, type DisplayText, toDisplayText } from './display-text.ts';
import DisplayTextWorker from './display-text.worker.ts?worker&inline';
import { useMasking } from './masking.tsx';

/** Below this, making the text takes less than a frame. */
const quickLength = 100_000;

type Body = Omit<BodyToShow, 'secrets' | 'isMasked'>;

/** The text to show; none while a long one is being made. */
export function useDisplayText({ body, contentData, contentType }: Body): DisplayText | undefined {
  const { secrets, isMasked } = useMasking();
  const wanted = useMemo(
    (): BodyToShow => ({ body, contentData, contentType, secrets, isMasked }),
    [body, contentData, contentType, secrets, isMasked],
  );
  const isQuick = (contentData?.length ?? body?.length ?? 0) <= quickLength;
  const atOnce = useMemo(() => (isQuick ? toDisplayText(wanted) : undefined), [isQuick, wanted]);
  const [made, setMade] = useState<{ of: BodyToShow; text: DisplayText }>();
  useEffect(() => {
    if (isQuick) return;
    const worker = new DisplayTextWorker();
    worker.onmessage = ({ data }: MessageEvent<DisplayText>) => setMade({ of: wanted, text: data });
    // Slower is better than never.
    worker.onerror = () => setMade({ of: wanted, text: toDisplayText(wanted) });
    worker.postMessage(wanted);
    return () => worker.terminate();
  }, [isQuick, wanted]);
  return atOnce ?? (made?.of === wanted ? made.text : undefined);
}
