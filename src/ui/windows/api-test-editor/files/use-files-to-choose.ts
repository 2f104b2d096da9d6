import { useEffect } from 'react';
import type { UnsavedApiTest } from '../../../../api-tests/editor-window/contract.ts';
import { flowsInUse, localFilesOf } from '../../../../api-tests/files/file-references.ts';
import { useNotice } from '../../../kit/notices.tsx';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';

/** What a window has left unsaved names files of this machine, and only who chooses one again lets vorn read it. */
export function useFilesToChoose(unsaved: UnsavedApiTest | undefined): void {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the window goes on with it
  useEffect(() => {
    if (!unsaved) return;
    const items = Object.values(flowsInUse(unsaved.document)).flatMap(
      ({ api_steps }) => api_steps?.item ?? [],
    );
    const names = localFilesOf(items).map(path => path.split(/[\\/]/).at(-1)!);
    if (!names.length) return;
    const files = new Intl.ListFormat(i18n.language).format(names);
    notify(text('files.choose.again', { files }), { kind: 'warning', persist: true });
  }, []);
}
