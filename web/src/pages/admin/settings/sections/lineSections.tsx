/*
 * Three settings forms: wholesale terms, production stages and repair services. Each names the
 * settings keys it edits, takes its field bindings and save from useEditSettingsKeys, and passes
 * save and editable on to SettingsSectionFrame, which wraps the inputs. The two list forms also
 * supply a tidy function that puts the typed rows through fillCodesFromNames, and they tell the
 * frame whether the rows are valid. None of the forms keeps state of its own.
 */
import Divider from '@mui/material/Divider';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { fillCodesFromNames, namesAreUnique } from '#topics/settings/names.ts';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { DaysField } from '../controls.tsx';
import { NamedAmountRowsEditor } from '../NamedAmountRowsEditor.tsx';

// The sections that exist only while their business line is on.

export function WholesaleSection({ shop, editable }: SectionProps) {
  const t = useT();
  const section = useEditSettingsKeys(shop, ['wholesale']);
  // The wholesale settings sit together in one object under one key, so membersOf splits its
  // binding into a binding for each member. The three inputs therefore edit parts of the same
  // value.
  const field = membersOf(section.field('wholesale'));
  return (
    <SettingsSectionFrame title={t('settings.sections.wholesale')} editable={editable} save={section.save}>
      <FieldGrid>
        <DaysField
          label={t('settings.wholesale.creditDays')}
          help={t('settings.wholesale.creditHelp')}
          max={365}
          {...field('creditDays')}
        />
        <RupeeField
          label={t('settings.wholesale.eway')}
          helperText={t('settings.wholesale.ewayHelp')}
          {...orZero(field('ewayThresholdPaise'))}
        />
      </FieldGrid>
      <SwitchRow
        label={t('settings.wholesale.lastRate')}
        help={t('settings.wholesale.lastRateHelp')}
        {...field('showLastRate')}
      />
    </SettingsSectionFrame>
  );
}

export function ProductionStagesSection({ shop, editable }: SectionProps) {
  const t = useT();
  const seesCost = useCurrentStaffRights().special('seeCost');
  // A new row starts with an empty code, and the editor below is given labels for a name and an
  // amount but none for a code. The tidy function is where codes come from.
  const { values, field, save } = useEditSettingsKeys(shop, ['productionStages'], {
    tidy: (typed) => ({ productionStages: fillCodesFromNames(typed.productionStages) }),
  });
  // At least one stage is required: an empty list makes valid false before the names are compared.
  // Without the seeCost right, amountLabel is false instead of the rate label, while ratePaise
  // stays part of the row and a new row still carries 0.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.stages')}
      help={t('settings.stages.help')}
      editable={editable}
      valid={values.productionStages.length > 0 && namesAreUnique(values.productionStages)}
      save={save}
    >
      <NamedAmountRowsEditor<'ratePaise'>
        ordered
        max={30}
        amountKey="ratePaise"
        newRow={{ code: '', name: '', ratePaise: 0 }}
        nameLabel={t('settings.stages.name')}
        amountLabel={seesCost && t('settings.stages.rate')}
        addLabel={t('settings.stages.add')}
        {...field('productionStages')}
      />
    </SettingsSectionFrame>
  );
}

export function RepairSection({ shop, editable }: SectionProps) {
  const t = useT();
  // Two keys share one save. The tidy function returns repairServices alone, because the number of
  // days has no codes to fill.
  const { values, field, save } = useEditSettingsKeys(shop, ['repairServices', 'repairUnclaimedDays'], {
    tidy: (typed) => ({ repairServices: fillCodesFromNames(typed.repairServices) }),
  });
  // Unlike the stages, the repair list is not tested for having a row; valid rests on the names
  // alone, and the days play no part in it.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.repair')}
      help={t('settings.repair.help')}
      editable={editable}
      valid={namesAreUnique(values.repairServices)}
      save={save}
    >
      <FieldGrid>
        <DaysField
          label={t('settings.repair.unclaimed')}
          help={t('settings.repair.unclaimedHelp')}
          {...field('repairUnclaimedDays')}
        />
      </FieldGrid>
      <Divider />
      <NamedAmountRowsEditor<'chargePaise'>
        max={60}
        amountKey="chargePaise"
        newRow={{ code: '', name: '', chargePaise: 0 }}
        nameLabel={t('settings.repair.name')}
        amountLabel={t('settings.repair.charge')}
        addLabel={t('settings.repair.add')}
        {...field('repairServices')}
      />
    </SettingsSectionFrame>
  );
}
