/** Why a value is not what a check expects. */
export type Mismatch =
  'missing' | 'different' | 'incomparable' | 'ambiguous' | 'no pattern' | 'nothing expected';

/**
 * The one rule book of comparisons; it gives nothing where the check holds. API tests take its text along to where
 * their scripts run: it uses nothing from outside of it.
 */
export function findMismatch(
  comparator: string,
  actual: unknown,
  expected: unknown,
  caseInsensitive = false,
  /**
   * Of a page "5.00" equals 5. Of a program that says so in a "text", "1.10" is another version than "1.1"; a "style" has
   * a dot before decimals only.
   */
  origin: 'page' | 'text' | 'style' = 'page',
): Mismatch | undefined {
  /** What a text can mean when it is asked how much it is. */
  interface Size {
    unit: string;
    size: bigint | number;
  }

  const unless = (holds: boolean): Mismatch | undefined => (holds ? undefined : 'different');

  const textOf = (value: unknown): string =>
    typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '');

  /** A decimal number as a whole one, so that long ones lose no digit. */
  function scaled(sign = '', whole = '', fraction = ''): bigint {
    const places = 40;
    return BigInt(sign + whole.replace(/\D/g, '') + fraction.slice(0, places).padEnd(places, '0'));
  }

  function areEqual(one: string, other: string): boolean {
    // No leading zeros: "007" is a code, not the number 7.
    const [first, second] = [one, other].map(text => /^([+-]?)(0|[1-9]\d*)(?:\.(\d+))?$/.exec(text));
    if (origin === 'text' || !first || !second) return one === other;
    return scaled(first[1], first[2], first[3]) === scaled(second[1], second[2], second[3]);
  }

  /** "-1,234.50 kr". A dot before three digits may part thousands or decimals, but not in what a program gives. */
  function amountsIn(text: string): Size[] {
    const [, before = '', digits = '', after = ''] = /^(\D*)(\d(?:[\d.,'’\s]*\d)?)(\D*)$/.exec(text) ?? [];
    // ".5" is a fraction, "v2" a version.
    if (/[.,]$|^v$/i.test(before)) return [];
    const grouped = /^([1-9]\d{0,2}(?:([.,'’\s])\d{3})(?:\2\d{3})*)(?:(?!\2)[.,](\d+))?$/.exec(digits);
    const plain = /^(0|[1-9]\d*)(?:[.,](\d+))?$/.exec(digits);
    const sign = /[-−]/.test(before) ? '-' : '';
    const unit = (before + after).replace(/[-−+\s]/g, '');
    const isExact = typeof actual === 'number' || origin === 'style';
    const sizes = [];
    if (grouped && !(plain && grouped[2] === '.' && isExact))
      sizes.push({ unit, size: scaled(sign, grouped[1], grouped[3]) });
    if (plain && grouped?.[2] !== ',') sizes.push({ unit, size: scaled(sign, plain[1], plain[2]) });
    return sizes;
  }

  function momentsIn(text: string): Size[] {
    const [, day, time = '00:00', zone = 'Z'] =
      /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)(Z|[+-]\d\d:\d\d)?)?$/.exec(text) ?? [];
    const size = Date.parse(`${day}T${time}${zone}`);
    return Number.isNaN(size) ? [] : [{ unit: 'moment', size }];
  }

  /** "1.10.0", "v2.1", "09:30" */
  function partsIn(text: string): Size[] {
    const [, separator] = /^v?\d+(?:([.:])\d+)(?:\1\d+)*$/i.exec(text) ?? [];
    if (!separator) return [];
    const parts = [...text.matchAll(/\d+/g), '', '', '', ''].slice(0, 5);
    return [{ unit: separator, size: BigInt(parts.map(part => String(part).padStart(12, '0')).join('')) }];
  }

  /** A number alone means the other's unit, unless that stands for thousands ("1.2K") or is a word ("Error 5"). */
  function doAgree({ unit }: Size, { unit: other }: Size): boolean {
    if (unit && other) return unit === other;
    const only = (unit + other).replace(/[\p{Sc}.]/gu, '');
    return only.length < 5 && !/^([kKMBT]|[bm]n|Mio|Mrd|[千万億兆].*)$/.test(only);
  }

  function bySize(fits: (order: number) => boolean): Mismatch | undefined {
    const [one, other] = [actual, expected].map(value =>
      textOf(value)
        .replace(/[\uff01-\uff5e]/g, wide => wide.normalize('NFKC'))
        .trim(),
    ) as [string, string];
    for (const sizesIn of [amountsIn, momentsIn, partsIn]) {
      const answers = sizesIn(one).flatMap(a =>
        sizesIn(other)
          .filter(b => doAgree(a, b))
          .map(b => fits(a.size === b.size ? 0 : a.size > b.size ? 1 : -1)),
      );
      if (answers.length) return new Set(answers).size > 1 ? 'ambiguous' : unless(answers[0]!);
    }
    return 'incomparable';
  }

  /** The pattern stands between slashes with its flags behind, or alone. */
  function byPattern(text: string, pattern: string): Mismatch | undefined {
    const [, source = pattern, given = ''] = /^\/(.+)\/([a-z]*)$/s.exec(pattern) ?? [];
    try {
      const flags = new Set([...given, ...(caseInsensitive ? ['i'] : [])]);
      return unless(new RegExp(source, [...flags].join('')).test(text));
    } catch {
      return 'no pattern';
    }
  }

  // Not even "does not equal" holds of nothing.
  if (actual === undefined) return 'missing';
  const fold = (text: string) => (caseInsensitive ? text.toLowerCase() : text);
  const [is, wanted] = [fold(textOf(actual)), fold(textOf(expected))];
  const rules: Record<string, () => Mismatch | undefined> = {
    equals: () => unless(areEqual(is, wanted)),
    does_not_equal: () => unless(!areEqual(is, wanted)),
    contains: () => unless(is.includes(wanted)),
    does_not_contain: () => unless(!is.includes(wanted)),
    starts_with: () => unless(is.startsWith(wanted)),
    starts_without: () => unless(!is.startsWith(wanted)),
    ends_with: () => unless(is.endsWith(wanted)),
    ends_without: () => unless(!is.endsWith(wanted)),
    greater_than: () => bySize(order => order > 0),
    less_than: () => bySize(order => order < 0),
    greater_than_or_equals: () => bySize(order => order >= 0),
    less_than_or_equals: () => bySize(order => order <= 0),
    matches_regex: () => byPattern(textOf(actual), textOf(expected)),
  };
  // Every text has an empty one in it: such a check could never fail.
  if (!wanted && ['contains', 'starts_with', 'ends_with', 'matches_regex'].includes(comparator))
    return 'nothing expected';
  // What compares no values never holds.
  return Object.hasOwn(rules, comparator) ? rules[comparator]!() : 'different';
}

/** Whether an actual value is what an assertion expects. */
export const performAssertion = (...comparison: Parameters<typeof findMismatch>): boolean =>
  findMismatch(...comparison) === undefined;

/** Whether there is anything that "matches regex" could compare with. */
export const isPattern = (text: string): boolean => findMismatch('matches_regex', '', text) !== 'no pattern';
