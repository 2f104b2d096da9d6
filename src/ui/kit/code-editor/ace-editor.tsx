import type { Ace } from 'ace-builds';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { faces } from '../../shell/theme/tokens.ts';
import { readyAce } from './ace.ts';
import { replaceText } from './replace-text.ts';
import styles from './source-code-editor.module.css';
import type { SourceCodeEditorProps } from './source-code-editor.tsx';

/** Options that follow from whether the code can be edited. */
const optionsFor = (isEditable: boolean) => ({
  enableBasicAutocompletion: isEditable,
  enableLiveAutocompletion: isEditable,
  highlightActiveLine: isEditable,
  showGutter: isEditable,
  showLineNumbers: isEditable,
  showPrintMargin: isEditable,
  enableSnippets: false,
  fontSize: 12,
  tabSize: 2,
  wrap: !isEditable,
  useSoftTabs: true,
  fontFamily: faces.code,
  // Escape leaves the editor, so that the Tab key doesn't end in it.
  enableKeyboardAccessibility: true,
});

export default function AceEditor({
  text = '',
  onChange,
  debounceChangePeriod,
  format = 'javascript',
  isReadOnly = false,
  theme = 'chrome',
  extraCompleters,
  optionsOverrides,
  ariaLabel,
  name,
  ref,
}: SourceCodeEditorProps) {
  const host = useRef<HTMLDivElement>(null);
  const editor = useRef<Ace.Editor>(null);
  const latest = useRef({ onChange, debounceChangePeriod });
  latest.current = { onChange, debounceChangePeriod };
  /** A change that the owner has not heard of yet. */
  const pending = useRef<{ timer: ReturnType<typeof setTimeout>; tell: () => void }>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the editor lives as long as the component
  useLayoutEffect(() => {
    const ace = readyAce().edit(host.current!, { value: text });
    editor.current = ace;
    const flush = () => pending.current?.tell();
    const form = host.current!.closest('form');
    ace.on('change', change => {
      if (isSilent.current) return;
      const tell = () => {
        clearTimeout(pending.current?.timer);
        pending.current = undefined;
        latest.current.onChange?.(ace.getValue(), change);
      };
      clearTimeout(pending.current?.timer);
      const delayMs = latest.current.debounceChangePeriod;
      if (!delayMs) return tell();
      pending.current = { timer: setTimeout(tell, delayMs), tell };
    });
    ace.on('blur', flush);
    form?.addEventListener('submit', flush, { capture: true });
    const resized = new ResizeObserver(() => ace.resize());
    resized.observe(host.current!);
    return () => {
      flush();
      form?.removeEventListener('submit', flush, { capture: true });
      resized.disconnect();
      ace.destroy();
    };
  }, []);

  useLayoutEffect(() => {
    if (typeof ref === 'function') ref(editor.current);
    else if (ref) ref.current = editor.current;
  }, [ref]);

  /** Set while the owner's text is put in, which it need not be told of. */
  const isSilent = useRef(false);
  useLayoutEffect(() => {
    // Older than what is being typed; the owner will get that, and then answer it.
    if (pending.current) return;
    isSilent.current = true;
    replaceText(editor.current!.session, text);
    isSilent.current = false;
  }, [text]);

  useLayoutEffect(() => {
    editor.current!.setReadOnly(isReadOnly);
    editor.current!.setOptions({ ...optionsFor(!isReadOnly), ...optionsOverrides });
    editor.current!.setTheme(`ace/theme/${theme}`);
  }, [isReadOnly, optionsOverrides, theme]);

  useLayoutEffect(() => {
    const { session } = editor.current!;
    session.setMode(`ace/mode/${format}`, () => {
      if (format !== 'javascript') return;
      const { $worker } = session as unknown as { $worker?: { call(name: string, args: unknown[]): void } };
      // Scripts use names of the page they run in, and need not use everything that they are given.
      $worker?.call('setOptions', [{ 'no-undef': false, 'no-unused-vars': false }]);
    });
  }, [format]);

  useLayoutEffect(() => {
    const input = editor.current!.textInput.getElement();
    if (ariaLabel) input.setAttribute('aria-label', ariaLabel);
    if (name) input.setAttribute('name', name);
  }, [ariaLabel, name]);

  useEffect(() => {
    if (!extraCompleters?.length) return;
    const tools = readyAce().require('ace/ext/language_tools');
    const standard = [tools.snippetCompleter, tools.textCompleter, tools.keyWordCompleter];
    tools.setCompleters([...standard, ...extraCompleters]);
    return () => tools.setCompleters(standard);
  }, [extraCompleters]);

  return <div ref={host} className={styles.host} />;
}
