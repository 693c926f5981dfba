/*
 * Shows one text in a bubble under its label, and marks the pair as a group named by that label.
 * An undefined or empty text appears as a dash.
 */
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { Hint } from '#ui/Hint.tsx';

const BUBBLE = {
  maxWidth: 520,
  px: 1.5,
  py: 1,
  borderRadius: '2px 12px 12px',
  bgcolor: '#DCF8C6',
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
};

/** A message as it will look in the chat. */
export function PreviewBubble({ label, text }: { label: string; text: string | undefined }) {
  return (
    <Stack role="group" aria-label={label} spacing={0.5}>
      <Hint>{label}</Hint>
      <Typography variant="body2" sx={BUBBLE}>
        {text || '—'}
      </Typography>
    </Stack>
  );
}
