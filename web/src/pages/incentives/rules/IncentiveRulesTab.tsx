/*
 * Shows the incentive rules as cards and opens the dialogs that add, edit or delete one. Two
 * pieces of state say which dialog is open and for which rule, and closing a dialog sets its state
 * back to null. The cards know nothing of the dialogs: their buttons are handed in as children.
 * Both dialogs refresh the incentive queries, which reloads this list.
 */
import type { IncentiveRule } from '@mirvo/domain/api/incentives.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { deleteRule, INCENTIVE_QUERIES, rulesQuery } from '../api.ts';
import { periodText, rateText } from '../labels.ts';
import { TwoAbreast, EditAndDelete } from '../listParts.tsx';
import { IncentiveRuleDialog } from './IncentiveRuleDialog.tsx';

/**
 * The empty list is handled here because `TwoAbreast` only lays out its children and has no text
 * for that case.
 */
export function IncentiveRulesTab() {
  const t = useT();
  // Guards only the add button; `EditAndDelete` checks the rights for its own two.
  const { can } = useCurrentStaffRights();
  const rules = useQuery(rulesQuery);
  // Three cases: null is closed, an empty object adds a new rule, and one with a `rule` edits it.
  // Holding the bare rule would leave adding and closed looking alike.
  const [editing, setEditing] = useState<{ rule?: IncentiveRule } | null>(null);
  // The whole rule is kept, since the question names it and the request needs its id.
  const [deleting, setDeleting] = useState<IncentiveRule | null>(null);
  return (
    <>
      <FilterBar>
        <Hint sx={{ flex: '1 1 240px' }}>{t('incentives.rulesHelp')}</Hint>
        {can('staff', 'edit') && (
          <AddButton label={t('incentives.addRule')} variant="contained" onClick={() => setEditing({})} />
        )}
      </FilterBar>
      <Loaded query={rules}>
        {(list) =>
          list.length === 0 ? (
            <EmptyState title={t('incentives.noRules')} sub={t('incentives.noRulesHelp')} />
          ) : (
            <TwoAbreast>
              {list.map((rule) => (
                <RuleCard key={rule.id} rule={rule}>
                  <EditAndDelete onEdit={() => setEditing({ rule })} onDelete={() => setDeleting(rule)} />
                </RuleCard>
              ))}
            </TwoAbreast>
          )
        }
      </Loaded>
      {editing && <IncentiveRuleDialog rule={editing.rule} onClose={() => setEditing(null)} />}
      {deleting && (
        <ConfirmDialog
          danger
          title={t('incentives.deleteRule', { name: deleting.name })}
          body={t('incentives.deleteRuleBody')}
          confirmLabel={t('common.delete')}
          onConfirm={() => deleteRule(deleting.id)}
          refresh={INCENTIVE_QUERIES}
          onClose={() => setDeleting(null)}
        />
      )}
    </>
  );
}

/**
 * A rule that is switched off stays in the list, faded and marked with a chip. The period is shown
 * only if at least one end is set, because `periodText` would otherwise print two bare ellipses.
 * The buttons passed as children come last in the row, after the chips and the period.
 */
function RuleCard({ rule, children: actions }: { rule: IncentiveRule; children: ReactNode }) {
  const t = useT();
  const masters = useLookupMasters();
  const { name, scope, stackable, active, fromDate, toDate } = rule;
  // At most one detail joins the scope's name, because the conditions exclude one another. A brand
  // rule adds its brand and an aged rule its number of days, whereas an article rule shows the
  // scope alone without naming the article.
  const subject = joinParts(
    t(`incentives.scope.${scope}`),
    scope === 'BRAND' && masters.brandName(rule.brandId),
    scope === 'CATEGORY' && masters.categoryName(rule.categoryId),
    scope === 'AGED' && t('incentives.agedN', { count: rule.agedDays ?? 0 }),
  );
  return (
    <Card component="section" aria-label={name} sx={{ p: 1.5, mb: 2, opacity: active ? 1 : 0.6 }}>
      <Box sx={{ display: 'flex', gap: 1.5, overflowWrap: 'anywhere' }}>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography sx={{ fontWeight: 700 }}>{name}</Typography>
          <Hint>{subject}</Hint>
        </Box>
        <Typography sx={{ maxWidth: '45%', fontWeight: 800, textAlign: 'right' }}>{rateText(rule)}</Typography>
      </Box>
      <ButtonRow sx={{ mt: 0.5 }}>
        <ToneChip
          label={t(stackable ? 'incentives.addsOnTop' : 'incentives.baseRule')}
          tone={stackable ? 'warning' : 'accent'}
        />
        {!active && <ToneChip label={t('incentives.off')} />}
        {(fromDate || toDate) && (
          <Typography variant="caption" color="textSecondary">
            {periodText(fromDate, toDate)}
          </Typography>
        )}
        {actions}
      </ButtonRow>
    </Card>
  );
}
