/*
 * Draws a print button that runs the caller's `onPrint` through `usePosting` and hands its result
 * on, whatever it is. Without a `label` it shows the common print text.
 */
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { usePosting } from '#ui/usePosting.ts';

export function ReportPrintButton({ onPrint, label }: { onPrint: () => unknown; label?: string }) {
  const t = useT();
  const printing = usePosting(() => onPrint());
  return (
    <Button
      variant="outlined"
      startIcon={<PrintOutlinedIcon />}
      onClick={() => void printing.run()}
      sx={{ minHeight: 44 }}
    >
      {label ?? t('common.print')}
    </Button>
  );
}
