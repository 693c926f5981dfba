/*
 * Shows one salesman's incentive statement for a month, with buttons to print it and to pay out
 * what is still due. The month belongs to the parent, while the chosen salesman is local state;
 * together they select the query whose result feeds both the sections and the buttons. Staff with
 * the `staff` right can switch between salesmen.
 */
import type { IncentiveStatement } from '@mirvo/domain/api/incentives.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { statementQuery, useActiveStaff } from '../api.ts';
import { MonthPicker, type MonthProps } from '../MonthPicker.tsx';
import { IncentivePayoutDialog } from '../payouts/IncentivePayoutDialog.tsx';
import { printIncentiveStatement } from './printStatement.ts';
import { Earnings, Figures, Payouts, SoldLines, TargetProgress } from './statementSections.tsx';

export function IncentiveStatementTab({ month, onMonth }: MonthProps) {
  const t = useT();
  const { can, staff: me } = useCurrentStaffRights();
  // The name may still be loading, in which case the print-out gets a blank one.
  const shopName = useCurrentShop().data?.name ?? '';
  const staff = useActiveStaff();
  // The signed-in person is only the starting choice: `useState` reads this on the first render
  // and ignores later changes of `me`.
  const [staffId, setStaffId] = useState(me?.id ?? '');
  // Without the `staff` right no id is passed on, not even one's own, so the query must cope with
  // a blank id.
  const query = useQuery(statementQuery(can('staff') ? staffId : '', month));
  // Holds the statement as it stood when the button was pressed, so the dialog keeps its figures
  // even if the query delivers new ones meanwhile. Null means the dialog is closed.
  const [paying, setPaying] = useState<IncentiveStatement | null>(null);
  // Undefined until the data has come, which keeps the print and pay buttons away until there is
  // something to print or pay.
  const shown = query.data;

  // Paying needs the right to edit staff and a balance above zero, so a settled or overpaid month
  // offers no button.
  return (
    <>
      <FilterBar>
        {can('staff') && (
          <OptionSelect
            label={t('incentives.salesman')}
            options={namedOptions(staff)}
            value={staffId}
            onChange={setStaffId}
            sx={{ minWidth: { xs: '100%', sm: 200 } }}
          />
        )}
        <MonthPicker month={month} onMonth={onMonth} />
        {shown && (
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, ml: 'auto' }}>
            <ReportPrintButton onPrint={() => printIncentiveStatement(shown, shopName)} />
            {can('staff', 'edit') && shown.balance > 0 && (
              <Button variant="contained" onClick={() => setPaying(shown)}>
                {t('incentives.pay')}
              </Button>
            )}
          </Box>
        )}
      </FilterBar>
      <Loaded query={query}>
        {(statement) => (
          <>
            <Figures statement={statement} />
            <TargetProgress statement={statement} />
            <Earnings statement={statement} />
            <SoldLines statement={statement} />
            <Payouts statement={statement} />
          </>
        )}
      </Loaded>
      {paying && <IncentivePayoutDialog statement={paying} onClose={() => setPaying(null)} />}
    </>
  );
}
