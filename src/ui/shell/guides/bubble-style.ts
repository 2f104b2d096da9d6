/*
 * Builds the style sheet that a bubble adopts in its shadow root. The shared rules are put
 * together once, when the module loads, from the theme's tokens and the pointer icon; each call
 * then adds the layer for its place. The classes under and over and the property --tip are set
 * from outside, by the code that positions the bubble.
 */
import { colors, layers, shadows, sizes, type } from '../theme/tokens.ts';
import type { GuidePlace } from './guide.ts';

/** In a page under test nothing may lie over it. */
const topmost = 2147483647;

/** A pointer that clicks. */
const strokes = 'M6 6l8.5 3.2-3.7 1.6-1.6 3.7zM1.8 4.9l1.7.5M4.9 1.8l.5 1.7M2.6 9.3l1.2-1.2M9.3 2.6 8.1 3.8';
/**
 * Encoded because the markup ends up inside a quoted url() in the rules: its own double quotes
 * would close that string, and a bare # would begin a fragment.
 */
const pointer = encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16" fill="none" stroke="${colors.ground}"
    stroke-width="1.3" stroke-linecap="round" stroke-linejoin="round"><path d="${strokes}"/></svg>`,
);

/** The same in the trainer and in any page: nothing of a page has this dark ground. */
const rules = `
:host { all: initial; position: fixed; inset: 0; pointer-events: none; }
* { box-sizing: border-box; margin: 0; }
[hidden] { display: none !important; }
.shade { position: fixed; pointer-events: auto; }
.ring {
  position: fixed;
  border-radius: 8px;
  box-shadow: inset 0 0 0 2px ${colors.accent}, inset 0 0 0 5px ${colors.ground}, 0 0 0 200vmax ${colors.shade};
}
.bubble {
  position: fixed;
  top: 0;
  left: 0;
  width: min(280px, calc(100vw - 24px));
  padding: 14px 16px 12px;
  border-radius: ${sizes.radiusLarge};
  background: ${colors.ink};
  color: ${colors.ground};
  box-shadow: ${shadows.floating};
  font: ${type.text};
  pointer-events: auto;
  -webkit-font-smoothing: antialiased;
}
.bubble:lang(ja) { word-break: auto-phrase; }
.under::before, .over::before {
  content: '';
  position: absolute;
  left: calc(var(--tip) - 6px);
  width: 12px;
  height: 12px;
  background: inherit;
  transform: rotate(45deg);
}
.under::before { top: -5px; }
.over::before { bottom: -5px; }
h3 { font: ${type.title}; text-wrap: balance; }
p { margin-top: 4px; color: ${colors.textOnInk}; text-wrap: pretty; }
footer {
  display: flex;
  align-items: center;
  gap: 8px;
  min-height: 28px;
  margin-top: 12px;
  color: ${colors.faintOnInk};
  font: ${type.small};
}
footer > :first-child { flex: 1; }
button {
  height: 28px;
  padding: 0 12px;
  border: 0;
  border-radius: ${sizes.radius};
  background: ${colors.ground};
  color: ${colors.ink};
  font: ${type.strong};
  cursor: pointer;
}
button:hover { background: ${colors.accentSoft}; }
button:focus-visible { outline: 2px solid ${colors.ground}; outline-offset: 2px; }
.turn { display: flex; align-items: center; gap: 6px; color: ${colors.ground}; font-weight: 500; }
.turn::before {
  content: '';
  width: 16px;
  height: 16px;
  background: url("data:image/svg+xml,${pointer}");
  animation: wait 1.8s ease-in-out infinite;
}
@keyframes wait { 50% { opacity: 0.5; } }
@media (prefers-reduced-motion: reduce) { .turn::before { animation: none; } }
`;

export function bubbleStyle(place: GuidePlace): CSSStyleSheet {
  const sheet = new CSSStyleSheet();
  // Among the trainer's own layers the guide has its fixed rank; a foreign page has no such order
  // to rely on.
  const layer = place === 'page' ? topmost : layers.guide;
  // The layer has to follow the shared rules. Both :host selectors weigh the same, so the later
  // one wins, and "all: initial" coming second would set the z-index back to auto.
  sheet.replaceSync(`${rules} :host { z-index: ${layer}; }`);
  return sheet;
}
