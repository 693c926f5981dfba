/*
 * Lists the scans of an audit whose barcode is unknown, and lets staff either drop one or match it
 * to an article and size. Both ways first tell the server, then clear the barcode from the local
 * scan queue through dropUnknownScans, and then refresh the audits. The tab keeps the scan being
 * matched; MatchDialog keeps the choice of article, size and whether to remember the barcode.
 */
import type { StockAudit, StockAuditDetail, UnknownAuditScan } from '@mirvo/domain/api/stockAudits.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { PairChip } from '#topics/footwear/PairChip.tsx';
import { SizePicker, type PickedPair } from '#topics/footwear/SizePicker.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { TABULAR } from '#ui/theme.ts';
import { usePosting } from '#ui/usePosting.ts';
import { AUDITS, deleteScan, resolveScan } from './api.ts';
import { dropUnknownScans } from './queue/scanQueue.ts';

export function AuditUnknownTab({ detail: { audit, unknown } }: { detail: StockAuditDetail }) {
  const t = useT();
  // Null means no dialog. The dialog is mounted anew for each scan, so a pair picked for an
  // earlier one cannot carry over.
  const [matching, setMatching] = useState<UnknownAuditScan | null>(null);
  // One posting serves all rows, so while a scan is being dropped, the drop button of each row is
  // disabled.
  const remove = usePosting(
    async (scan: UnknownAuditScan) => {
      // The server comes first: if this call fails, the next line does not run and the local queue
      // keeps its entry.
      await deleteScan(audit.id, scan.id);
      dropUnknownScans(audit.id, scan.barcode);
    },
    { refresh: [AUDITS] },
  );

  return (
    <>
      {unknown.length > 0 && <Hint spaced>{t('stockops.audit.unknownHelp')}</Hint>}
      <ListCard empty={<EmptyState title={t('stockops.audit.noUnknown')} sub={t('stockops.audit.unknownHelp')} />}>
        {unknown.map((scan) => (
          <ListRow
            key={scan.id}
            title={<span style={TABULAR}>{scan.barcode}</span>}
            sub={joinParts(formatDateTime(scan.at), scan.staffName)}
            chips={
              <>
                <Button variant="outlined" onClick={() => setMatching(scan)} sx={{ minHeight: 44 }}>
                  {t('stockops.audit.match')}
                </Button>
                <Button color="error" disabled={remove.busy} onClick={() => remove.run(scan)} sx={{ minHeight: 44 }}>
                  {t('stockops.audit.drop')}
                </Button>
              </>
            }
          />
        ))}
      </ListCard>
      {matching && <MatchDialog audit={audit} scan={matching} onClose={() => setMatching(null)} />}
    </>
  );
}

function MatchDialog({ audit, scan, onClose }: { audit: StockAudit; scan: UnknownAuditScan; onClose: () => void }) {
  const t = useT();
  // A remembered barcode changes the catalogue, which counting alone does not allow.
  const mayRemember = useCurrentStaffRights().can('stock', 'edit');
  // The article whose sizes are on offer; null closes the size picker. It is apart from `pair`,
  // which holds the finished choice.
  const [sizesOf, setSizesOf] = useState<string | null>(null);
  const [pair, setPair] = useState<PickedPair | null>(null);
  // Starts ticked for those who may edit stock. For others it starts unticked and the box is
  // disabled, so they send `false`.
  const [saveBarcode, setSaveBarcode] = useState(mayRemember);

  // Clears the pair before the sizes open, so that submitting is off until a new size is picked.
  // Otherwise the pair of the previous article could be counted while another is being chosen.
  // Closing the picker without a choice leaves no pair.
  function pickSizeOf(articleId: string) {
    setPair(null);
    setSizesOf(articleId);
  }

  return (
    <FormDialog
      title={t('stockops.audit.matchTitle', { code: scan.barcode })}
      submitLabel={t('stockops.audit.countIt')}
      canSubmit={pair !== null}
      onSubmit={async () => {
        // `canSubmit` is false while there is no pair, so the empty string only satisfies the
        // type. The answer has to be returned, because the success message reads `resolved` from
        // it.
        const answer = await resolveScan(audit.id, scan.id, { variantId: pair?.variantId ?? '', saveBarcode });
        dropUnknownScans(audit.id, scan.barcode);
        return answer;
      }}
      success={({ resolved }) => t('stockops.audit.matched', { count: resolved })}
      refresh={[AUDITS]}
      onClose={onClose}
    >
      <ArticlePicker autoFocus onPick={(article) => pickSizeOf(article.id)} />
      <SizePicker
        articleId={sizesOf}
        locationId={audit.locationId}
        allowOut
        onPick={setPair}
        onClose={() => setSizesOf(null)}
      />
      {pair && (
        <ButtonRow sx={{ mt: 1 }}>
          <PairChip {...pair} />
          <Button onClick={() => pickSizeOf(pair.articleId)}>{t('stockops.audit.changeSize')}</Button>
        </ButtonRow>
      )}
      <CheckField
        label={t('stockops.audit.keepBarcode')}
        value={saveBarcode}
        onChange={setSaveBarcode}
        disabled={!mayRemember}
      />
    </FormDialog>
  );
}
