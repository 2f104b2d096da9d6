/*
 * Shows an address template with its variables filled in, and copies it. The template is cut into
 * literal pieces and references; each reference becomes a marked value with a tip that names it.
 * Masking happens while the pieces are built, so screen and clipboard get the same text, whereas
 * the note below looks up the unmasked values.
 */
import { Fragment } from 'react';
import { ownMember } from '../../../../model/page/index.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { Tip } from '../../../kit/tip.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { PlusNote } from '../../../variables/plus-note.tsx';
import { splitAtReferences } from '../../../variables/split-at-references.ts';
import { useMasked } from '../results/masking.tsx';
import styles from './request.module.css';

interface UrlPreviewProps {
  urlTemplate: string;
  /** Name to text. */
  variables: Record<string, string>;
}

/** The address as it will be asked, with the values of its variables. */
export function UrlPreview({ urlTemplate, variables }: UrlPreviewProps) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  const pieces = splitAtReferences(urlTemplate).map(({ text: literal, name }) => ({
    name,
    text: name === undefined ? literal : Object.hasOwn(variables, name) ? masked(variables[name]!) : '',
  }));
  const copy = () => navigator.clipboard.writeText(pieces.map(piece => piece.text).join(''));
  return (
    <div className={styles.address}>
      <div className={styles.preview}>
        {urlTemplate && (
          <>
            <span>
              {pieces.map((piece, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a piece is known by its place
                <Fragment key={index}>
                  {piece.name === undefined ? (
                    piece.text
                  ) : (
                    <Tip text={`{{@${piece.name}}}`}>
                      <mark>{piece.text}</mark>
                    </Tip>
                  )}
                </Fragment>
              ))}
            </span>
            <IconButton
              size="sm"
              iconName="copy"
              ariaLabel={text('request.basics.copy.url.preview')}
              tooltip={text('request.basics.copy.url.preview')}
              onClick={() => void copy()}
            />
          </>
        )}
      </div>
      <PlusNote address={urlTemplate} getValue={name => ownMember(variables, name)} />
    </div>
  );
}
