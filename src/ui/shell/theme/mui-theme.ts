import { createTheme, type ThemeOptions } from '@mui/material/styles';
import { colors, faces, layers, shadows, sizes, spacingUnit, type } from './tokens.ts';

declare module '@mui/material/styles' {
  interface Palette {
    neutral: Palette['primary'];
  }
  interface PaletteOptions {
    neutral?: PaletteOptions['primary'];
  }
}

const focusRing = { outline: `2px solid ${colors.accent}`, outlineOffset: 1 };

/** Labels stand above their fields: they stay readable when a field is full, and Japanese ones have room. */
const fields: ThemeOptions['components'] = {
  MuiTextField: { defaultProps: { size: 'small', variant: 'outlined' } },
  MuiFormControl: { defaultProps: { size: 'small' } },
  MuiInputLabel: {
    defaultProps: { shrink: true, disableAnimation: true },
    styleOverrides: {
      root: {
        position: 'static',
        transform: 'none',
        marginBottom: 4,
        font: type.small,
        fontWeight: 'var(--medium)',
        color: colors.inkSoft,
        whiteSpace: 'normal',
        maxWidth: 'none',
        pointerEvents: 'auto',
        '&.Mui-focused': { color: colors.inkSoft },
        '&.Mui-error': { color: colors.bad },
        '&.Mui-disabled': { color: colors.inkFaint },
      },
    },
  },
  MuiOutlinedInput: {
    defaultProps: { notched: false },
    styleOverrides: {
      root: {
        font: type.text,
        minHeight: sizes.control,
        padding: 0,
        backgroundColor: colors.ground,
        '&.Mui-focused .MuiOutlinedInput-notchedOutline': { borderWidth: 1.5, borderColor: colors.accent },
        '&:hover:not(.Mui-focused, .Mui-error, .Mui-disabled) .MuiOutlinedInput-notchedOutline': {
          borderColor: colors.inkSoft,
        },
        '&.Mui-error .MuiOutlinedInput-notchedOutline': { borderColor: colors.bad },
        '&.Mui-disabled': { backgroundColor: colors.groundSoft },
        '&.Mui-disabled .MuiOutlinedInput-notchedOutline': { borderColor: colors.line },
      },
      input: {
        height: 'auto',
        padding: '6px 10px',
        '&::placeholder': { color: colors.inkFaint, opacity: 1 },
        '&.Mui-disabled': { WebkitTextFillColor: colors.inkSoft },
      },
      multiline: { '& textarea': { padding: '6px 10px' } },
      adornedStart: { paddingLeft: 8, '& .MuiOutlinedInput-input': { paddingLeft: 6 } },
      adornedEnd: { paddingRight: 4 },
      notchedOutline: { top: 0, borderColor: colors.edge, '& legend': { display: 'none' } },
    },
  },
  MuiFormHelperText: {
    styleOverrides: {
      root: {
        margin: '4px 0 0',
        font: type.small,
        color: colors.inkSoft,
        '&.Mui-error': { color: colors.bad },
      },
    },
  },
  MuiAutocomplete: {
    defaultProps: { size: 'small' },
    styleOverrides: {
      inputRoot: {
        '&.MuiOutlinedInput-root.MuiInputBase-sizeSmall': {
          padding: '1px 56px 1px 4px',
          '& .MuiAutocomplete-input': { padding: '5px 6px' },
        },
      },
      paper: { boxShadow: shadows.floating, border: `1px solid ${colors.line}` },
      listbox: { padding: 4, font: type.text },
      option: {
        minHeight: '0 !important',
        padding: '6px 8px !important',
        borderRadius: sizes.radiusSmall,
        '&.Mui-focused, &:hover': { backgroundColor: `${colors.groundStrong} !important` },
        '&[aria-selected="true"]': { backgroundColor: `${colors.accentSoft} !important` },
      },
      noOptions: { font: type.text, color: colors.inkSoft },
      groupLabel: { font: type.tiny, lineHeight: '28px', color: colors.inkSoft },
      tag: { margin: 2, height: 24, borderRadius: sizes.radiusSmall, font: type.small },
      endAdornment: { right: '4px !important' },
    },
  },
};

const surfaces: ThemeOptions['components'] = {
  MuiPaper: { defaultProps: { elevation: 0 }, styleOverrides: { root: { backgroundImage: 'none' } } },
  MuiDialog: {
    styleOverrides: { paper: { borderRadius: sizes.radiusLarge, boxShadow: shadows.floating, margin: 16 } },
  },
  MuiBackdrop: {
    styleOverrides: { root: { '&:not(.MuiBackdrop-invisible)': { backgroundColor: colors.backdrop } } },
  },
  MuiPopover: {
    styleOverrides: { paper: { boxShadow: shadows.floating, border: `1px solid ${colors.line}` } },
  },
  MuiDivider: { styleOverrides: { root: { borderColor: colors.line } } },
};

export const muiTheme = createTheme({
  spacing: spacingUnit,
  shape: { borderRadius: Number.parseInt(sizes.radius, 10) },
  palette: {
    primary: {
      main: colors.accent,
      dark: colors.accentStrong,
      light: colors.accentSoft,
      contrastText: colors.onAccent,
    },
    secondary: { main: colors.inkSoft, contrastText: colors.ground },
    neutral: { main: colors.inkSoft, contrastText: colors.ground },
    success: { main: colors.good, light: colors.goodSoft, contrastText: colors.ground },
    warning: { main: colors.heal, light: colors.healSoft, contrastText: colors.ground },
    error: { main: colors.bad, dark: colors.badStrong, light: colors.badSoft, contrastText: colors.ground },
    text: { primary: colors.ink, secondary: colors.inkSoft, disabled: colors.inkFaint },
    divider: colors.line,
    background: { default: colors.ground, paper: colors.ground },
  },
  typography: { fontFamily: faces.text, fontSize: 13, htmlFontSize: 16 },
  zIndex: { modal: layers.dialog, tooltip: layers.popup, snackbar: layers.notice },
  transitions: {
    duration: {
      enteringScreen: 120,
      leavingScreen: 80,
      short: 120,
      shorter: 80,
      shortest: 60,
      standard: 140,
    },
  },
  motion: { reducedMotion: 'system' },
  components: {
    ...fields,
    ...surfaces,
    MuiButtonBase: {
      defaultProps: { disableRipple: true },
      styleOverrides: { root: { '&.Mui-focusVisible, &:focus-visible': focusRing } },
    },
    MuiSvgIcon: { defaultProps: { fontSize: 'small' } },
  },
});
