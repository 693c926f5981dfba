/*
 * Shows a party's base terms and its rate rules by scope, and saves changes to the rules as one
 * list. The scope cards get the rows of all scopes and hand back a whole new array, which is kept
 * as the edited copy until it is saved or dropped. While there is such a copy, the bar with the
 * leave and save buttons shows.
 */
import type { PartyOverview, PartyRateRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { PARTY_RATE_SCOPES } from '@mirvo/domain/wholesale.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQueryClient } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { ActionBar } from '#ui/ActionBar.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { WHOLESALE, wholesaleApi, wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleErrorBox } from '../frame/WholesaleErrorBox.tsx';
import { RateScopeCard } from './RateScopeCard.tsx';

export function PartyRateListTab({
  overview: { party, rates },
  onEdit,
}: {
  overview: PartyOverview;
  onEdit: () => void;
}) {
  const t = useT();
  const { edit } = useWholesaleRights();
  const queryClient = useQueryClient();
  // The server's rows show until one is changed; from then on these do, until they are saved or dropped.
  const form = useForm<{ edited: PartyRateRow[] | null }>({ edited: null });
  const { edited } = form.values;
  // Null means untouched, so an emptied list still counts as an edit and can be saved.
  const rows = edited ?? rates;

  // The first change resets the form to the server's rows, in the shape that the posting's source
  // reads again, and then sets the changed ones. Changes must come as new arrays, since onSuccess
  // tells later typing from saved rows by identity.
  function change(changed: PartyRateRow[]) {
    if (!edited) form.reset({ edited: rates });
    form.set({ edited: changed });
  }

  // Sends the rows of every scope together; a removed row is simply absent from the list.
  async function save() {
    // A rule is a rate or a discount, and a server may send the other as 0.
    const rules = rows.map(({ scope, refId, discountBp, rate }) => {
      // A rate other than zero wins. Rate 0 with discount 500 is sent as discount 500 and rate
      // null; rate 45000 with discount 0 is sent as rate 45000 and discount null.
      const byDiscount = !rate && discountBp != null;
      return { scope, refId, discountBp: byDiscount ? discountBp : null, rate: byDiscount ? null : (rate ?? null) };
    });
    await wholesaleApi.ratesSet(party.id, rules);
    // Waited for, or the old rows would show again for a moment.
    await queryClient.invalidateQueries({ queryKey: ['ws'] });
  }
  const drop = () => form.reset({ edited: null });
  const saving = usePosting(save, {
    inline: true,
    source: form.record(async () => ({ edited: (await readAgain(wholesaleQueries.party(party.id))).rates })),
    success: t('common.saved'),
    refresh: WHOLESALE,
    // What was typed while the save was under way is still unsaved.
    onSuccess: () => form.set((now) => (now.edited === edited ? { edited: null } : now)),
  });

  // Saving is blocked while a row has neither rate nor discount, as a newly added one does. A
  // discount of zero counts as filled in. A base discount of zero is passed on as null.
  return (
    <>
      <SectionCard
        title={t('wholesale.rates.base')}
        actions={
          edit && (
            <Button size="small" onClick={onEdit}>
              {t('common.edit')}
            </Button>
          )
        }
      >
        <Stack spacing={1.5}>
          <DefinitionList
            rows={[
              [t('wholesale.party.rateBasis'), t(`wholesale.party.basis${party.rateBasis ?? 'WSP'}`)],
              [t('wholesale.party.discount'), formatPercent(party.discountBp || null)],
            ]}
          />
          <Hint>{t('wholesale.rates.order')}</Hint>
        </Stack>
      </SectionCard>
      {PARTY_RATE_SCOPES.map((scope) => (
        <RateScopeCard key={scope} scope={scope} rows={rows} onChange={change} />
      ))}
      {edited && (
        <>
          <WholesaleErrorBox error={saving.error} />
          <ActionBar>
            <LeaveButton posting={saving} onLeave={drop} />
            <Button
              variant="contained"
              loading={saving.busy}
              disabled={rows.some((row) => row.rate == null && row.discountBp == null)}
              onClick={() => void saving.run()}
            >
              {t('wholesale.rates.save')}
            </Button>
          </ActionBar>
        </>
      )}
    </>
  );
}
