/*
 * Small text in the secondary colour; props passed in are spread last and so override both
 * defaults.
 */
import Typography, { type TypographyProps } from '@mui/material/Typography';

export function HelpLine(props: TypographyProps) {
  return <Typography variant="body2" color="textSecondary" {...props} />;
}
