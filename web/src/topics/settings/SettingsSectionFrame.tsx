/*
 * Gives a settings section its card, form, help text, error and Save button, around the fields
 * passed as children. Submitting calls `save.run`, and the state of that save comes back through
 * `busy` and `error`. Where the section is not editable, the fieldset and a special theme together
 * disable the fields.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { createTheme, ThemeProvider } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { FormEvent, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { APP_THEME } from '#ui/theme.ts';

interface Props {
  title: string;
  help?: string;
  editable: boolean;
  /**
   * False disables Save but leaves the fields usable, so that the entry can be corrected.
   */
  valid?: boolean;
  save: { run: () => unknown; busy: boolean; error: unknown };
  saveLabel?: string;
  children: ReactNode;
}

export const SECTION_WIDTH = 760;

// A disabled fieldset stops the browser's own controls, but neither stops the kit's selects nor greys anything.
const DISABLED = { defaultProps: { disabled: true } };
/**
 * Laid over APP_THEME, so everything else keeps its look. These are default props: a control that
 * passes its own `disabled`, even false, overrides them and must take `editable` into account
 * itself.
 */
const READ_ONLY_THEME = createTheme(APP_THEME, {
  components: { MuiTextField: DISABLED, MuiSwitch: DISABLED, MuiButton: DISABLED, MuiIconButton: DISABLED },
});

export function SettingsSectionFrame({ title, help, editable, valid = true, save, saveLabel, children }: Props) {
  const t = useT();

  // Stops the browser from submitting the form and loading a page. The result of `run` is not
  // awaited, as progress and failure arrive through the `save` prop.
  function submit(event: FormEvent) {
    event.preventDefault();
    save.run();
  }

  return (
    <SectionCard title={title}>
      <Box component="form" noValidate onSubmit={submit} sx={{ maxWidth: SECTION_WIDTH }}>
        {help && (
          <Typography variant="body2" color="textSecondary" sx={{ mb: 2.5 }}>
            {help}
          </Typography>
        )}
        <Stack
          component="fieldset"
          disabled={!editable}
          sx={{ gap: 2, minWidth: 0, border: 0, p: 0, m: 0, mt: 1, mb: 2.5 }}
        >
          {editable ? children : <ThemeProvider theme={READ_ONLY_THEME}>{children}</ThemeProvider>}
        </Stack>
        <ErrorAlert error={save.error} />
        <Button
          type="submit"
          variant="contained"
          disabled={!editable || !valid}
          loading={save.busy}
          sx={{ minWidth: 120 }}
        >
          {saveLabel ?? t('common.save')}
        </Button>
      </Box>
    </SectionCard>
  );
}
