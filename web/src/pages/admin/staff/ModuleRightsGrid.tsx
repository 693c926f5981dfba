/*
 * Edits which actions are granted in each module, as a controlled input: it keeps no copy of the
 * rights, reads them from value and reports each change through onChange. Both layouts go through
 * the same isGranted and toggle, so they differ in looks and not in what a tick means.
 */
import {
  PERMISSION_ACTIONS,
  PERMISSION_MODULES,
  type PermissionAction,
  type PermissionModule,
  type StaffPermissions,
} from '@mirvo/domain/permissions.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Checkbox from '@mui/material/Checkbox';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import type { Binding } from '#ui/bindings.ts';
import { CheckField } from '#ui/CheckField.tsx';
import type { Column } from '#ui/columns.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { toggleAction } from './staffForm.ts';

/** A table of modules by actions; on a phone, a box for each module. */
export function ModuleRightsGrid({ value: modules, onChange }: Binding<StaffPermissions['modules']>) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // A module may be absent from the rights, which counts as nothing granted.
  const isGranted = (module: PermissionModule, action: PermissionAction) => modules[module]?.includes(action) ?? false;
  // Passes on a new object in which one module's list is replaced and the others are kept. A
  // module with no entry starts from an empty list. The new state comes from the current rights
  // and not from the checkbox event, which is why the callers drop its argument.
  const toggle = (module: PermissionModule, action: PermissionAction) =>
    onChange({ ...modules, [module]: toggleAction(modules[module] ?? [], action) });

  if (narrow) {
    // The action labels are the same in every box, so the legend of the fieldset tells a screen
    // reader which module they belong to. Browsers keep a fieldset at least as wide as its
    // content, and minWidth 0 lets it shrink on a phone.
    return PERMISSION_MODULES.map((module) => (
      <Box
        key={module}
        component="fieldset"
        sx={{
          m: 0,
          px: 1.5,
          py: 0.5,
          minWidth: 0,
          border: 1,
          borderColor: 'divider',
          borderRadius: 1,
          '& label': { minHeight: 44 },
        }}
      >
        <Typography component="legend" sx={{ fontWeight: 700, px: 0.5 }}>
          {t(`staff.modules.${module}`)}
        </Typography>
        {PERMISSION_ACTIONS.map((action) => (
          <CheckField
            key={action}
            label={t(`staff.actions.${action}`)}
            value={isGranted(module, action)}
            onChange={() => toggle(module, action)}
          />
        ))}
      </Box>
    ));
  }

  return (
    <Card>
      <DataTable
        bare
        label={t('staff.permissions')}
        rows={PERMISSION_MODULES}
        columns={[
          { header: '', cell: (module) => t(`staff.modules.${module}`) },
          ...PERMISSION_ACTIONS.map((action): Column<PermissionModule> => ({
            header: t(`staff.actions.${action}`),
            align: 'center',
            width: '12%',
            // These checkboxes have no visible label of their own, so the aria-label joins module
            // and action. The negative margin keeps the checkbox padding from making the rows
            // taller.
            cell: (module) => (
              <Checkbox
                checked={isGranted(module, action)}
                onChange={() => toggle(module, action)}
                slotProps={{
                  input: { 'aria-label': `${t(`staff.modules.${module}`)}: ${t(`staff.actions.${action}`)}` },
                }}
                sx={{ my: -1 }}
              />
            ),
          })),
        ]}
      />
    </Card>
  );
}
