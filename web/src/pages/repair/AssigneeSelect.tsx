/*
 * A select for who does a repair job, offering nobody, staff and karigars in one list. Ids of both
 * kinds go through repairAssigneeCode, so a staff member and a karigar with the same id stay
 * apart.
 */
import { useT } from '#platform/messages.ts';
import { useSalesmen } from '#topics/billing/salesmen.ts';
import { useSupplierChoices } from '#topics/suppliers/supplierChoices.ts';
import type { Option } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { repairAssigneeCode } from './assignee.ts';

interface Props {
  value: string;
  onChange: (code: string) => void;
  /** Who the job is with, for a user whose lists do not hold that person. */
  assignedName?: string | null;
  disabled?: boolean;
}

/**
 * The heading is a disabled option that cannot be picked. An empty group gives no heading at all.
 */
function group(heading: string, members: Option<string>[]): Option<string>[] {
  return members.length > 0 ? [{ value: heading, label: heading, disabled: true }, ...members] : [];
}

export function AssigneeSelect({ assignedName, ...select }: Props) {
  const t = useT();
  const staff = useSalesmen().map(({ id, name }) => ({
    value: repairAssigneeCode({ assignedStaffId: id }),
    label: name,
  }));
  const karigars = useSupplierChoices('KARIGAR').map(({ id, name }) => ({
    value: repairAssigneeCode({ karigarId: id }),
    label: name,
  }));
  const options = [
    { value: '', label: t('repair.f.notAssigned') },
    ...group(t('common.staff'), staff),
    ...group(t('repair.f.karigars'), karigars),
  ];
  // A value missing from both lists gets an option of its own at the end, named by assignedName.
  // Otherwise the select would hold a value it cannot show.
  if (!options.some(({ value }) => value === select.value)) options.push({ value: select.value, label: assignedName });
  return <OptionSelect label={t('repair.f.assign')} options={options} {...select} />;
}
