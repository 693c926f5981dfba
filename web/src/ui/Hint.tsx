import Typography, { type TypographyProps } from '@mui/material/Typography';

/** A line of help in the quieter text colour. `spaced` keeps what follows at a distance. */
export function Hint({ spaced, ...props }: TypographyProps & { spaced?: boolean }) {
  return <Typography variant="body2" color="textSecondary" sx={spaced ? { mb: 1.5 } : undefined} {...props} />;
}
