/*
 * The dialog for adding or editing a staff member. staffFormOf turns the record into form values,
 * the inputs change those through field, and staffRequestOf turns them back into the request for
 * addStaff or editStaff. Whether staff is given decides between the two, and also the titles, the
 * help texts and the active switch. Role and rights are replaced by a notice on the owner's
 * record, and when people who are not the owner open their own.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { ROLES, type Role } from '@mirvo/domain/permissions.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { SettingsHeading, SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm, type Form } from '#ui/useForm.ts';
import { addStaff, editStaff, staffListQuery } from '../api.ts';
import { GoogleLinkChip } from './GoogleLinkChip.tsx';
import { PinField } from './PinField.tsx';
import { canSaveStaff, isEmailOk, staffFormOf, staffRequestOf, type StaffForm } from './staffForm.ts';
import { StaffRightsEditor } from './StaffRightsEditor.tsx';

/**
 * Leaves out OWNER, so that role cannot be picked in this dialog.
 */
const STAFF_ROLES: readonly Role[] = ROLES.filter((role) => role !== 'OWNER');

/** Without `staff` it adds a person. */
export function StaffEditorDialog({ staff, onClose }: { staff?: Staff; onClose: () => void }) {
  const t = useT();
  const me = useCurrentStaffRights();
  // The same conversion serves a new person, where staff is undefined, and the later rereading of
  // the record, so both yield values of one shape.
  const form = useForm(() => staffFormOf(staff));
  const { values, field } = form;
  // True when someone other than the owner edits their own record. It hides the role and rights
  // from them, while name, phone, email, PIN and incentive remain open. For a new person the
  // undefined test stops the check before staff.id is read.
  const selfLocked = !me.isOwner && staff !== undefined && staff.id === me.staff?.id;
  const emailOk = isEmailOk(values.email);
  // Shown while the email passes the check; otherwise the field shows the invalid message instead.
  // On the owner's record the email field is disabled as well.
  const emailHelp = staff?.isOwner ? 'staff.ownerEmailHelp' : 'staff.loginEmailHelp';

  function save() {
    // The form values still hold a role and permissions when their controls are hidden, so
    // staffRequestOf is given the original record and selfLocked beside them.
    const request = staffRequestOf(values, staff, selfLocked);
    return staff ? editStaff(staff.id, request) : addStaff(request);
  }

  // When editing, source reads the staff list again, picks out the record with the same id and
  // converts it with staffFormOf. A new person has no stored record, so source stays undefined.
  // Submitting depends on canSaveStaff, which judges the whole form, and not just on the email
  // check that marks its field.
  return (
    <FormDialog
      title={t(staff ? 'staff.edit' : 'staff.add')}
      maxWidth="md"
      canSubmit={canSaveStaff(values)}
      onSubmit={save}
      source={
        staff &&
        form.record(async () => staffFormOf(stillThere(await readAgain(staffListQuery), ({ id }) => id === staff.id)))
      }
      success={t('common.saved')}
      refresh={[['staff']]}
      onClose={onClose}
    >
      <FieldGrid>
        <TextInput label={t('common.name')} required autoFocus={!staff} maxLength={80} {...field('name')} />
        <PhoneInput mobileOnly label={t('common.phone')} {...field('phone')} />
      </FieldGrid>

      <SettingsHeading title={t('staff.signIn')} />
      <div>
        <TextInput
          label={t('staff.loginEmail')}
          type="email"
          placeholder="name@gmail.com"
          maxLength={120}
          disabled={staff?.isOwner}
          error={!emailOk}
          helperText={t(emailOk ? emailHelp : 'staff.emailInvalid')}
          htmlInput={{ autoCapitalize: 'none', autoCorrect: 'off' }}
          sx={{ mb: 0.5 }}
          {...field('email')}
        />
        {staff?.email && !staff.isOwner && <GoogleLinkChip linked={staff.googleLinked} />}
      </div>
      <FieldGrid>
        <PinField
          label={t(staff ? 'staff.setPin' : 'auth.newPin')}
          help={joinParts(staff?.hasPin && t('staff.pinSet'), t('staff.pinHelp'))}
          {...field('pin')}
        />
        <PercentField
          label={t('staff.incentive')}
          helperText={staff && t('staff.incentiveHelp')}
          max={BP_SCALE}
          {...orZero(field('incentiveBp'))}
        />
      </FieldGrid>

      {selfLocked || staff?.isOwner ? (
        <Alert severity="info">{t(selfLocked ? 'staff.selfLocked' : 'staff.ownerLocked')}</Alert>
      ) : (
        <RoleAndRights form={form} isNew={!staff} />
      )}
    </FormDialog>
  );
}

/**
 * The part of the dialog that is left out for locked records. It works on the dialog's own form,
 * so its changes are saved with the rest.
 */
function RoleAndRights({ form: { values, set, field }, isNew }: { form: Form<StaffForm>; isNew: boolean }) {
  const t = useT();
  // Role and permissions are set together, and the preset replaces the permissions as a whole.
  // Rights ticked by hand are lost when another role is chosen. The button calls this with the
  // role already selected, which puts that role's preset back after such edits.
  const applyRole = (role: Role) => set({ role, permissions: rolePreset(role) });
  // The active switch is left out for a new person, whose form keeps the value it started with.
  return (
    <>
      <Divider />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 2, rowGap: 1 }}>
        <OptionSelect
          label={t('staff.role')}
          options={toOptions(STAFF_ROLES, (role) => t(`staff.roles.${role}`))}
          value={values.role}
          onChange={applyRole}
          sx={{ maxWidth: { sm: 260 } }}
        />
        <Button variant="outlined" onClick={() => applyRole(values.role)}>
          {t('staff.applyTemplate')}
        </Button>
        {!isNew && <SwitchField label={t(values.active ? 'staff.active' : 'staff.inactive')} {...field('active')} />}
      </Box>
      <SettingsHint>{t('staff.roleHelp')}</SettingsHint>
      <StaffRightsEditor {...field('permissions')} />
    </>
  );
}
