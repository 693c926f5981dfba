/*
 * Adds or edits an incentive rule in a dialog. `ruleFormOf` turns a rule into form values,
 * `isCompleteRule` decides whether they can be submitted and `ruleRequestOf` turns them into the
 * request. In between, the values steer which fields appear: the scope picks its own field, the
 * kind picks rupees or percent, and a priority is asked only of a rule that is not stackable. All
 * parts share the one form object, so the nested fields write straight into it.
 */
import type { IncentiveRule } from '@mirvo/domain/api/incentives.ts';
import { INCENTIVE_SCOPES, MAX_AGED_DAYS, MAX_RULE_PRIORITY } from '@mirvo/domain/incentives.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useCursorAfterChoice } from '#ui/useCursorAfterList.ts';
import { useForm, type Form } from '#ui/useForm.ts';
import { INCENTIVE_QUERIES, rulesQuery, saveRule } from '../api.ts';
import { isCompleteRule, ruleFormOf, ruleRequestOf, type RuleForm } from './ruleForm.ts';

/**
 * Without a `rule` it adds one, and the cursor starts in the name. An existing rule also gets a
 * `source`, which reads the whole list again and finds the rule by its id, since the list is the
 * query used for rules here.
 */
export function IncentiveRuleDialog({ rule, onClose }: { rule?: IncentiveRule; onClose: () => void }) {
  const t = useT();
  const form = useForm(() => ruleFormOf(rule));
  // The two rates are separate form fields, `perPair` and `percent`, so the number typed for one
  // kind is not taken for the other. The percent field asks for the cursor whenever it appears,
  // which is on switching to that kind and also on opening a percent rule.
  const { values, field } = form;
  return (
    <FormDialog
      title={t(rule ? 'incentives.editRule' : 'incentives.addRule')}
      canSubmit={isCompleteRule(values)}
      onSubmit={() => saveRule(ruleRequestOf(values))}
      source={
        rule && form.record(async () => ruleFormOf(stillThere(await readAgain(rulesQuery), ({ id }) => id === rule.id)))
      }
      refresh={INCENTIVE_QUERIES}
      onClose={onClose}
    >
      <TextInput
        label={t('common.name')}
        placeholder={t('incentives.ruleNameHint')}
        maxLength={80}
        autoFocus={!rule}
        {...field('name')}
      />
      <OptionSelect
        label={t('incentives.paidOn')}
        options={toOptions(INCENTIVE_SCOPES, (scope) => t(`incentives.scope.${scope}`))}
        {...field('scope')}
      />
      <ScopeFields form={form} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 2 }}>
        <ToggleChoice
          aria-label={t('incentives.rate')}
          options={[
            { value: 'PER_PAIR', label: t('incentives.kindPerPair') },
            { value: 'PERCENT', label: t('incentives.kindPercent') },
          ]}
          {...field('kind')}
        />
        {values.kind === 'PER_PAIR' ? (
          <RupeeField label={t('incentives.perPairAmount')} sx={{ width: 170 }} {...field('perPair')} />
        ) : (
          <PercentField autoFocus label={t('incentives.percentOfSale')} sx={{ width: 170 }} {...field('percent')} />
        )}
      </Box>
      <FieldGrid minWidth={150}>
        <DateField
          look="around"
          label={t('common.from')}
          helperText={t(rule ? 'incentives.changeHelp' : 'incentives.fromHelp')}
          clearable
          {...field('fromDate')}
        />
        <DateField
          look="ahead"
          start={values.fromDate}
          label={t('common.to')}
          clearable
          min={values.fromDate || undefined}
          {...field('toDate')}
        />
      </FieldGrid>
      <SwitchField
        label={t('incentives.stackable')}
        helperText={t('incentives.stackableHelp')}
        {...field('stackable')}
      />
      {!values.stackable && (
        <IntegerField
          label={t('incentives.priority')}
          helperText={t('incentives.priorityHelp')}
          max={MAX_RULE_PRIORITY}
          {...field('priority')}
        />
      )}
      <SwitchField label={t('incentives.ruleOn')} {...field('active')} />
    </FormDialog>
  );
}

/** Asks which brand, category, article or age the chosen scope means. */
function ScopeFields({ form }: { form: Form<RuleForm> }) {
  // Changing the scope only swaps the field on show. Nothing here clears what was entered for the
  // former scope.
  const t = useT();
  const masters = useLookupMasters();
  switch (form.values.scope) {
    case 'BRAND':
      return (
        <OptionSelect
          label={t('common.brand')}
          options={namedOptions(masters.brandsWith(form.values.brandId))}
          {...form.field('brandId')}
        />
      );
    case 'CATEGORY': {
      // A category is shown by the label that `masters` builds, not by its plain name, so its
      // options are put together here.
      const options = masters.categoriesWith(form.values.categoryId).map((category) => ({
        value: category.id,
        label: masters.categoryLabel(category),
      }));
      return <OptionSelect label={t('common.category')} options={options} {...form.field('categoryId')} />;
    }
    case 'ARTICLE':
      return <ArticleScope form={form} />;
    case 'AGED':
      // The age runs from 1 day up to `MAX_AGED_DAYS`.
      return (
        <IntegerField
          label={t('incentives.agedDays')}
          helperText={t('incentives.agedHelp')}
          min={1}
          max={MAX_AGED_DAYS}
          {...form.field('agedDays')}
        />
      );
    // This scope needs no value of its own, only an explanation.
    case 'ODD_SIZE':
      return <Alert severity="info">{t('incentives.oddHelp')}</Alert>;
    // The remaining scopes have nothing more to ask.
    default:
      return null;
  }
}

/**
 * The form keeps only the article's id, while the text that names it lives in this component.
 */
function ArticleScope({ form }: { form: Form<RuleForm> }) {
  const t = useT();
  const { articleId } = form.values;
  // Empty until an article is picked here. An existing rule brings an id but no name, so a general
  // text says that its article is kept. The same happens after switching the scope away and back,
  // because that discards this state but not the id in the form.
  const [picked, setPicked] = useState('');
  // Told whether an article is still missing; its ref goes to the picker's input.
  const article = useCursorAfterChoice(!articleId);
  return (
    <Box>
      <ArticlePicker
        inputRef={article}
        chosen={Boolean(articleId)}
        onPick={({ id, articleNo, name }) => {
          // The id and the text must change together, or the line below would name the former
          // article.
          form.set({ articleId: id });
          setPicked(joinParts(articleNo, name));
        }}
      />
      {articleId && (
        <Typography variant="body2" sx={{ mt: 1, fontWeight: picked ? 700 : undefined }}>
          {picked || t('incentives.articleKept')}
        </Typography>
      )}
    </Box>
  );
}
