import '@fontsource-variable/inter';
import './page.css';
import { StyledEngineProvider, ThemeProvider } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { muiTheme } from './mui-theme.ts';
import { cssVariables } from './tokens.ts';

const variables = `:root{${Object.entries(cssVariables)
  .map(([name, value]) => `${name}:${value}`)
  .join(';')}}`;

/** Gives everything inside the look of the application. The kit's own styles win over those of MUI. */
export function Look({ children }: { children: ReactNode }) {
  return (
    <StyledEngineProvider injectFirst>
      <style href="look" precedence="look">
        {variables}
      </style>
      <ThemeProvider theme={muiTheme}>{children}</ThemeProvider>
    </StyledEngineProvider>
  );
}
