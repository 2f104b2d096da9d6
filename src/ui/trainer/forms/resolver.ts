import type { FieldValues, Resolver } from 'react-hook-form';

/** Rules that look at several fields at once: what is wrong, by field. An empty message is none. */
export const resolverOf =
  <Values extends FieldValues>(
    validate: (values: Values) => Partial<Record<keyof Values, string>>,
  ): Resolver<Values> =>
  values => {
    const wrong = Object.entries(validate(values)).filter(([, message]) => message);
    const errors = Object.fromEntries(wrong.map(([name, message]) => [name, { type: 'validate', message }]));
    return wrong.length ? { values: {}, errors: errors as never } : { values, errors: {} };
  };
