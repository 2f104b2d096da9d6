import type { KeyInFiles } from './text-files.ts';

/** Texts that count things have a form for one and one for several. */
type Base<Key> = Key extends `${infer Name}_one` | `${infer Name}_other` ? Name : Key;
/** Every text of the application: one that is not there does not compile. */
type FullTextKey = Base<KeyInFiles>;
type Bare<Key> = Key extends `${string}:${infer Name}` ? Name : never;
export type TextKey = FullTextKey | Bare<FullTextKey>;

/** A key that is written out has to be there; of one that is put together, some text has to fit. */
export type KnownKey<Key extends string> = Key extends TextKey
  ? Key
  : string extends Key
    ? Key
    : [Extract<TextKey, Key>] extends [never]
      ? never
      : Key;

/** How the keys go on that begin in this way. */
export type KeyAfter<Start extends string, Key = TextKey> = Key extends `${Start}${infer End}` ? End : never;
