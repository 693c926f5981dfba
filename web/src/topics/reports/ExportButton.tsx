/*
 * Shows a download button to staff who may export, and nothing to others. A click runs
 * `downloadExport` through `usePosting`, and the button is disabled while that is busy.
 */
import FileDownloadOutlinedIcon from '@mui/icons-material/FileDownloadOutlined';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { usePosting } from '#ui/usePosting.ts';
import { downloadExport } from './downloadExport.ts';

interface Props {
  url: string;
  params?: object;
  /** The file's name, unless the server gives one. */
  name: string;
  label: string;
  variant?: 'outlined' | 'contained';
}

export function useMayExport(): boolean {
  const { isOwner, special } = useCurrentStaffRights();
  return isOwner || special('export');
}

export function ExportButton({ url, params, name, label, variant = 'outlined' }: Props) {
  const t = useT();
  const download = usePosting(() => downloadExport(url, params, name), { success: t('reports.downloaded') });
  // This return has to stay below the other hooks, and `useMayExport` calls one too, so that each
  // render runs the same hooks in the same order.
  if (!useMayExport()) return null;
  return (
    <Button
      variant={variant}
      startIcon={<FileDownloadOutlinedIcon />}
      disabled={download.busy}
      onClick={() => void download.run()}
      sx={{ minHeight: 44 }}
    >
      {label}
    </Button>
  );
}
