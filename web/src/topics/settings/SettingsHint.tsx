/*
 * Small texts for settings forms: a muted hint that can turn into an error, and a heading that may
 * carry such a hint below it.
 */
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

export function SettingsHint({ error, children }: { error?: boolean; children: ReactNode }) {
  // As an error it takes the role "alert", so that screen readers announce it when it appears.
  return (
    <Typography
      variant="body2"
      role={error ? 'alert' : undefined}
      color={error ? 'error' : 'textSecondary'}
      sx={{ overflowWrap: 'anywhere' }}
    >
      {children}
    </Typography>
  );
}

/** Heads a part of a long form. */
export function SettingsHeading({ title, hint }: { title: string; hint?: string }) {
  return (
    <div>
      <Typography component="h3" sx={{ fontWeight: 700 }}>
        {title}
      </Typography>
      {hint && <SettingsHint>{hint}</SettingsHint>}
    </div>
  );
}
