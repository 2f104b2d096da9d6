/**
 * Every colour, size and typeface that people see. MUI's theme is made from these values, and each page has them
 * as CSS variables: `colors.inkSoft` is `var(--ink-soft)`, `type.small` is `font: var(--type-small)`.
 */

export const colors = {
  /** Text: what is read first, what explains it, what only has to be there. */
  ink: '#1d1c26',
  inkSoft: '#5c5a6b',
  inkFaint: '#6f6c80',
  inkDisabled: '#a5a2b5',

  /** Dividers between areas; the edge of a control that can be changed stands out from its ground. */
  line: '#e6e4ee',
  edge: '#8a869e',

  ground: '#ffffff',
  groundSoft: '#f7f6fb',
  groundStrong: '#efedf7',
  backdrop: '#1d1c2666',
  /** Over what is there to be seen, but not used now. */
  shade: '#1d1c2622',
  veil: '#fffffff0',

  accent: '#5a53c7',
  accentStrong: '#4a43b6',
  accentSoft: '#eeecfb',
  accentInk: '#453fa6',
  accentFaint: '#c9c6e4',
  onAccent: '#ffffff',

  /** Passed, failed, healed; each with the ground behind it. */
  good: '#1c7a4d',
  goodSoft: '#e5f5ec',
  bad: '#b3261e',
  badStrong: '#8f1d16',
  badSoft: '#fdecea',
  badInk: '#7d1a14',
  heal: '#8a5a00',
  healSoft: '#fff3dc',

  /** How much a finding weighs, below `bad` and beside it. */
  serious: '#9a3f00',
  seriousSoft: '#fdeee2',
  moderate: '#7a5a00',
  moderateSoft: '#fdf5dc',
  minor: '#2d5f8a',
  minorSoft: '#e8f1f9',

  record: '#d3302f',
  recordStrong: '#b92625',
  mark: '#ffe9a8',

  /** Texts and signs on a dark ground. */
  textOnInk: '#e2e0ec',
  faintOnInk: '#c4c2d4',
  goodOnInk: '#7fd8a8',
  healOnInk: '#ffd27a',
  badOnInk: '#ff9d94',
  groundOnInk: '#ffffff26',

  /** The dots of the loading indicator, beside `good` and `accent`. */
  pink: '#d6558c',
  yellow: '#e0a526',
  teal: '#2b9c9c',
} as const;

const face =
  "'Inter Variable', 'Hiragino Sans', 'Yu Gothic UI', Meiryo, 'Noto Sans CJK JP', 'Noto Sans JP', system-ui, sans-serif";
const codeFace =
  "ui-monospace, SFMono-Regular, Menlo, Consolas, 'DejaVu Sans Mono', 'Noto Sans Mono CJK JP', monospace";
export const faces = { text: face, code: codeFace } as const;

/** Letters, and what holds them, grow with the size that a person has chosen for text; most have 16 px for it. */
const grows = (pixels: number) => `${pixels / 16}rem`;
const font = (weight: number, size: number, line: number, family = face) =>
  `${weight} ${grows(size)}/${grows(line)} ${family}`;

/** As values of the CSS property `font`. */
export const type = {
  text: font(400, 13, 18),
  strong: font(600, 13, 18),
  small: font(400, 12, 16),
  tiny: font(600, 11, 16),
  title: font(600, 14, 20),
  heading: font(600, 16, 24),
  code: font(500, 12, 18, codeFace),
} as const;

/** Distances are steps of 4 px: `var(--space-2)` is 8 px. */
export const spacingUnit = 4;
const spaces = Object.fromEntries(
  [1, 2, 3, 4, 5, 6, 8, 10, 12].map(step => [step, `${step * spacingUnit}px`]),
);

export const sizes = {
  radius: '6px',
  radiusSmall: '4px',
  radiusLarge: '10px',
  /** A weight between text and headings. */
  medium: 500,
  /** Height of a button or a field, and of the small ones in rows and toolbars. */
  control: grows(32),
  controlSmall: grows(24),
  bar: grows(44),
  icon: grows(18),
} as const;

export const shadows = {
  raised: '0 1px 2px #1d1c2614, 0 4px 16px #1d1c2624',
  floating: '0 2px 4px #1d1c261a, 0 16px 40px #1d1c2633',
  focus: `0 0 0 2px ${colors.ground}, 0 0 0 4px ${colors.accent}`,
} as const;

/** Layers, from the page up. */
export const layers = {
  field: 100,
  pane: 1045,
  guide: 1200,
  tour: 1250,
  dialog: 1300,
  popup: 1400,
  notice: 1500,
} as const;

const kebab = (name: string) => name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);
const variables = (prefix: string, values: Record<string, string | number>) =>
  Object.entries(values).map(([name, value]): [string, string] => [`--${prefix}${kebab(name)}`, `${value}`]);

export const cssVariables: Record<string, string> = Object.fromEntries([
  ...variables('', colors),
  ...variables('type-', type),
  ...variables('space-', spaces),
  ...variables('', sizes),
  ...variables('shadow-', shadows),
  ...variables('layer-', layers),
]);
