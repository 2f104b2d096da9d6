/*
 * Shows the title of the snippet editor, chosen by whether a snippet is open, with a fixed
 * description and a help link below it.
 */
import { helpAddress } from '../../trainer/store/actions/web-application.ts';
import { useText } from '../shell/texts/use-text.ts';
import type { SnippetRecord } from './parameters.ts';

interface SnippetEditorHeadingProps {
  snippet?: SnippetRecord | undefined;
  snippetType?: string;
}

const headingOf = (snippet: SnippetRecord | undefined, snippetType?: string) => {
  // The id tells the two kinds apart here, not the `reusable` flag. The type counts only while
  // there is no snippet: "postman" gives the API title, anything else the general one.
  if (snippet) return snippet.id ? 'edit.reusable.snippet' : 'edit.one.time.snippet';
  return snippetType === 'postman' ? 'create.new.apiSnippet' : 'create.new.snippet';
};

export function SnippetEditorHeading({ snippet, snippetType }: SnippetEditorHeadingProps) {
  const text = useText('snippets');
  return (
    <header>
      <h2>{text(`snippets:heading.${headingOf(snippet, snippetType)}`)}</h2>
      <p>
        {text('snippets:heading.create.new.snippet.description')}{' '}
        <a href={helpAddress('snippets')} target="_blank" rel="noreferrer">
          {text('common:learn.more')}
        </a>
      </p>
    </header>
  );
}
