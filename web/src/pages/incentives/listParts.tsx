import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { IconAction } from '#ui/IconAction.tsx';

const SQUARE = { width: 44, height: 44 };

/** The edit and delete buttons of a rule or a target, each for those who hold its right. */
export function EditAndDelete({ onEdit, onDelete }: { onEdit: () => void; onDelete: () => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  return (
    <Box sx={{ display: 'flex', ml: 'auto' }}>
      {can('staff', 'edit') && (
        <IconAction label={t('common.edit')} icon={EditOutlinedIcon} onClick={onEdit} sx={SQUARE} />
      )}
      {can('staff', 'delete') && (
        <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={onDelete} sx={SQUARE} />
      )}
    </Box>
  );
}

/** One card across on a phone, two on a wide screen. */
export function TwoAbreast({ children }: { children: ReactNode }) {
  const gridTemplateColumns = { xs: 'minmax(0, 1fr)', md: 'repeat(2, minmax(0, 1fr))' };
  return <Box sx={{ display: 'grid', gridTemplateColumns, columnGap: 2 }}>{children}</Box>;
}
