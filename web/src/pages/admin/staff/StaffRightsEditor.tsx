/*
 * Edits a complete StaffPermissions value: module rights, special rights, discount limits, allowed
 * devices and login hours. It holds no state; membersOf derives a binding for each part, and
 * changes leave through the one onChange as a new permissions object. Devices and login hours call
 * onChange directly, because they need a check or set two members at once.
 */
import { DEVICE_KINDS, SPECIAL_RIGHTS, type DeviceKind, type StaffPermissions } from '@mirvo/domain/permissions.ts';
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import { useT } from '#platform/messages.ts';
import { SettingsHeading } from '#topics/settings/SettingsHint.tsx';
import { membersOf, type Binding } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TimeField } from '#ui/TimeField.tsx';
import { ModuleRightsGrid } from './ModuleRightsGrid.tsx';

/**
 * Null in both members means no restriction on hours. They are set as a pair, since the editor
 * looks at loginFrom alone to decide whether hours apply.
 */
const ANY_TIME = { loginFrom: null, loginTo: null };
/**
 * Starting hours for when the any-time switch is turned off; both can then be changed in the time
 * fields.
 */
const SHOP_HOURS = { loginFrom: '09:00', loginTo: '21:00' };

export function StaffRightsEditor(rights: Binding<StaffPermissions>) {
  const t = useT();
  const { value, onChange } = rights;
  const field = membersOf(rights);
  // Bindings nest: a switch changes one member of special, and that change passes up through field
  // to the onChange of the whole value.
  const special = membersOf(field('special'));
  // Null means no limit and shows the text saying so. A limit of 0 is not null, so it does not
  // show that text.
  const cap = (key: 'maxDiscountPercentBp' | 'maxDiscountAmount') => ({
    ...field(key),
    // The role proposes it.
    proposed: true,
    helperText: value[key] === null && t('staff.noLimit'),
  });

  // The toggle group reports the full list of chosen kinds, and an empty list is ignored: pressing
  // the only chosen device leaves it chosen, so the last one cannot be removed. Turning any time
  // on clears both hours, and turning it off again brings 09:00 to 21:00, not the hours entered
  // before.
  return (
    <>
      <SettingsHeading title={t('staff.permissions')} />
      <ModuleRightsGrid {...field('modules')} />

      <SettingsHeading title={t('staff.specials')} />
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '1fr 1fr' }, columnGap: 2, mt: -1 }}>
        {SPECIAL_RIGHTS.map((right) => (
          <SwitchField key={right} label={t(`staff.special.${right}`)} {...special(right)} />
        ))}
      </Box>

      <SettingsHeading title={t('staff.limits')} />
      <FieldGrid>
        <PercentField label={t('staff.maxDiscountPercent')} {...cap('maxDiscountPercentBp')} />
        <RupeeField label={t('staff.maxDiscountAmount')} {...cap('maxDiscountAmount')} />
      </FieldGrid>

      <SettingsHeading title={t('staff.devicesAllowed')} />
      <ToggleButtonGroup
        color="primary"
        size="small"
        aria-label={t('staff.devicesAllowed')}
        value={value.devices}
        onChange={(_, devices: DeviceKind[]) => devices.length > 0 && onChange({ ...value, devices })}
        sx={{ flexWrap: 'wrap' }}
      >
        {DEVICE_KINDS.map((kind) => (
          <ToggleButton key={kind} value={kind} sx={{ px: 2, gap: 0.5 }}>
            {value.devices.includes(kind) && <CheckIcon fontSize="small" />}
            {t(`common.deviceKinds.${kind}`)}
          </ToggleButton>
        ))}
      </ToggleButtonGroup>

      <div>
        <SettingsHeading title={t('staff.loginHours')} />
        <SwitchField
          label={t('staff.anyTime')}
          value={!value.loginFrom}
          onChange={(anyTime) => onChange({ ...value, ...(anyTime ? ANY_TIME : SHOP_HOURS) })}
        />
      </div>
      {value.loginFrom && (
        <FieldGrid minWidth={130}>
          <TimeField label={t('staff.fromTime')} {...field('loginFrom')} />
          <TimeField label={t('staff.toTime')} {...field('loginTo')} />
        </FieldGrid>
      )}
    </>
  );
}
