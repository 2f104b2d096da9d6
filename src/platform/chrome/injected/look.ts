/** The application's look for what the desktop itself draws: menus, message boxes, the folder dialog. */
export const look = /* css */ `
@font-face { font-family: Inter; src: url(/.desktop/inter.woff2); font-weight: 100 900 }
:root {
  --ink: #1d1c26; --ink-2: #5c5a6b; --ink-3: #726f83; --line: #e6e4ee; --bg: #fff; --bg-2: #f7f6fb; --bg-3: #efedf7;
  --accent: #5a53c7; --accent-dark: #4a43b6; --accent-soft: #eeecfb;
  --bad: #b3261e; --bad-soft: #fdecea; --heal: #8a5a00; --heal-soft: #fff3dc;
  --shadow: 0 1px 2px #0002, 0 12px 32px #0003;
}
* { box-sizing: border-box }
html, body { height: 100%; margin: 0 }
body {
  display: flex; flex-direction: column; overflow: hidden; background: var(--page, #fff); color: var(--ink);
  font: 400 0.8125rem/1.125rem Inter, 'Noto Sans CJK JP', 'Hiragino Sans', 'Yu Gothic UI', system-ui, sans-serif;
  -webkit-font-smoothing: antialiased; user-select: none; cursor: default;
}
button, input { font: inherit; color: inherit }

#stage { flex: 1; position: relative; min-height: 0 }
#stage iframe { position: absolute; inset: 0; width: 100%; height: 100%; border: 0; background: var(--page, #fff) }

#bar { display: none; flex-wrap: wrap; min-height: 1.75rem; padding: 0 0.25rem; background: var(--bg-2); border-bottom: 1px solid var(--line) }
#bar.shown { display: flex; align-items: center }
#bar button { height: 1.375rem; padding: 0 0.5rem; border: 0; border-radius: 0.25rem; background: none; color: var(--ink-2) }
#bar button:hover, #bar button[aria-expanded=true] { background: var(--bg-3); color: var(--ink) }
#bar button:focus-visible { outline: 2px solid var(--accent); outline-offset: -2px }

.overlay { position: fixed; inset: 0; z-index: 1 }
.overlay.shade { display: grid; place-items: center; background: #1d1c2666; z-index: 3 }
#bar { position: relative; z-index: 2 }
[role=menu] {
  position: fixed; min-width: 11.25rem; max-width: 26.25rem; max-height: calc(100% - 0.5rem); overflow-y: auto; padding: 0.25rem;
  background: var(--bg); border: 1px solid var(--line); border-radius: 0.5rem; box-shadow: var(--shadow); outline: 0;
}
[role^=menuitem] {
  display: flex; align-items: center; height: 1.75rem; padding: 0 0.5rem 0 1.5rem; border-radius: 0.25rem; position: relative;
  white-space: nowrap; outline: 0;
}
[role^=menuitem] > span { overflow: hidden; text-overflow: ellipsis }
[role^=menuitem] kbd { margin-left: auto; padding-left: 1.5rem; font: inherit; font-size: 0.75rem; color: var(--ink-3) }
[role^=menuitem]:focus { background: var(--accent); color: #fff }
[role^=menuitem]:focus kbd { color: #fffd }
[role^=menuitem][aria-disabled=true] { color: var(--ink-3); opacity: .6 }
[role^=menuitem][aria-disabled=true]:focus { background: var(--bg-3); color: var(--ink-3) }
[role^=menuitem][aria-checked=true]::before { content: '✓'; position: absolute; left: 0.5rem; font-weight: 600 }
[role=menuitemradio][aria-checked=true]::before { content: '•' }
[role=separator] { height: 1px; margin: 0.25rem 0.5rem; background: var(--line) }

.box {
  display: flex; flex-direction: column; width: min(26.25rem, calc(100% - 2rem)); max-height: calc(100% - 2rem);
  padding: 1.25rem; background: var(--bg); border-radius: 0.625rem; box-shadow: var(--shadow);
}
.box .says { display: flex; gap: 0.75rem; min-height: 0 }
.box .kind {
  flex: none; width: 2rem; height: 2rem; border-radius: 50%; display: grid; place-items: center;
  font-weight: 700; font-size: 1rem; background: var(--accent-soft); color: var(--accent);
}
.box .kind.error { background: var(--bad-soft); color: var(--bad) }
.box .kind.warning { background: var(--heal-soft); color: var(--heal) }
.box .text { min-width: 0; overflow-y: auto; user-select: text; cursor: auto; overflow-wrap: anywhere; white-space: pre-line }
.box h1 { margin: 0; font-size: 0.875rem; line-height: 1.25rem; font-weight: 600 }
.box .kind + .text h1 { padding-top: 0.375rem }
.box p { margin: 0.5rem 0 0; color: var(--ink-2) }
.box .buttons { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 0.5rem; margin-top: 1.25rem }
.box button {
  min-height: 2rem; padding: 0.375rem 0.875rem; border: 1px solid var(--line); border-radius: 0.375rem; background: var(--bg); font-weight: 600;
}
.box button:hover { background: var(--bg-2) }
.box button.main { background: var(--accent); border-color: var(--accent); color: #fff }
.box button.main:hover { background: var(--accent-dark) }
.box button:disabled { opacity: .5 }
.box :focus-visible { outline: 2px solid var(--accent); outline-offset: 2px }

.folders input { width: 100%; height: 2rem; margin: 0.75rem 0 0.5rem; padding: 0 0.625rem; border: 1px solid var(--line); border-radius: 0.375rem }
.folders [role=listbox] { height: 16.25rem; overflow-y: auto; border: 1px solid var(--line); border-radius: 0.375rem; padding: 0.25rem }
.folders [role=option] { padding: 0.3125rem 0.5rem; border-radius: 0.25rem; overflow: hidden; text-overflow: ellipsis; white-space: nowrap }
.folders [role=option][aria-selected=true] { background: var(--accent-soft); color: var(--accent-dark) }
.folders .none { padding: 0.3125rem 0.5rem; color: var(--ink-3) }
.folders .wrong { min-height: 1.125rem; margin: 0.375rem 0 0; color: var(--bad) }
`;
