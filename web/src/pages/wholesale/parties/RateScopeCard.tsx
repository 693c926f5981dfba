/*
 * Edits the rate rules of one scope within a list that holds all scopes. It keeps no rows itself:
 * adding, changing and removing each build a new full list and pass it to the parent, whose rows
 * then come back as props. Articles are added through a picker, brands and categories through a
 * menu, and both leave out what is already listed.
 */
import type { PartyRateRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { PartyRateScope } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useCursorAfterList } from '#ui/useCursorAfterList.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { DeleteButton, ShareField } from '../kit/fields.tsx';
import { Wrap } from '../kit/text.tsx';

/**
 * What a picker knows about a row; the card adds the scope and the two empty values.
 */
type Target = Omit<PartyRateRow, 'scope' | 'discountBp' | 'rate'>;

interface Props {
  scope: PartyRateScope;
  /** The rows of every scope. */
  rows: PartyRateRow[];
  onChange: (rows: PartyRateRow[]) => void;
}

/** The brands, the categories or the articles of a party's rate list. */
export function RateScopeCard({ scope, rows, onChange }: Props) {
  const t = useT();
  const { edit } = useWholesaleRights();
  // Filtering keeps the same row objects, which the edits below rely on to find a row in the full
  // list.
  const own = rows.filter((row) => row.scope === scope);
  const listed = own.map((row) => row.refId);

  // Refuses a second row for the same target. A new row starts with neither rate nor discount, and
  // the rate list cannot be saved until one is typed.
  const add = (target: Target) =>
    !listed.includes(target.refId) && onChange([...rows, { ...target, scope, discountBp: null, rate: null }]);

  const adder =
    scope === 'ARTICLE' ? (
      <ArticlePicker
        label={t('wholesale.rates.addArticle')}
        exclude={listed}
        onPick={({ id, articleNo, name, wsp, mrp }) => add({ refId: id, articleNo, name, wsp, mrp })}
      />
    ) : (
      <MasterAdder scope={scope} listed={listed} onAdd={add} />
    );

  // Positions are looked up in rows, not in own: with one brand before two categories, the second
  // category is 1 in own but 2 in rows. The row must be an element of rows itself, since a miss
  // gives -1 and with(-1) would replace the last row.
  return (
    <SectionCard title={t(`wholesale.rates.${scope}`)}>
      <Stack spacing={1.5} sx={{ maxWidth: 720 }}>
        {own.length === 0 && <Hint>{t('wholesale.rates.noneYet')}</Hint>}
        {own.map((row) => (
          <RateRow
            key={row.refId}
            row={row}
            onChange={(patch) => onChange(rows.with(rows.indexOf(row), { ...row, ...patch }))}
            onRemove={() => onChange(rows.filter((other) => other !== row))}
          />
        ))}
        {edit && adder}
      </Stack>
    </SectionCard>
  );
}

interface RowProps {
  row: PartyRateRow;
  onChange: (patch: Partial<PartyRateRow>) => void;
  onRemove: () => void;
}

/** An article has a special rate or a discount, never both: typing one clears the other. */
function RateRow({ row, onChange, onRemove }: RowProps) {
  const t = useT();
  const { edit } = useWholesaleRights();
  const { categoryName } = useLookupMasters();
  // A category goes by its current name in the masters; without one, the name held in the row is
  // used.
  const name = (row.scope === 'CATEGORY' && categoryName(row.refId)) || joinParts(row.articleNo, row.name);
  // A price that is absent or zero is left out of the line.
  const prices = joinParts(
    Boolean(row.wsp) && `${t('wholesale.rates.wsp')} ${formatRupees(row.wsp)}`,
    Boolean(row.mrp) && `${t('common.mrp')} ${formatRupees(row.mrp)}`,
  );
  const field = { disabled: !edit, sx: { width: 124 } };
  // True for any row with both values empty, so also for one whose only value has just been
  // cleared.
  const isNew = row.rate === null && row.discountBp === null;
  // One field per empty row takes the cursor: the special rate for an article, through autoFocus,
  // and the discount for a brand or category, through this ref.
  const discount = useCursorAfterList(isNew && row.scope !== 'ARTICLE');
  // Clearing a field patches that field alone, so emptying the rate does not touch a discount.
  // Typing a rate of 300 over a discount of 500 gives rate 300 and discount null; a typed zero
  // clears the other as well.
  return (
    <Wrap>
      <Box sx={{ flex: row.scope === 'ARTICLE' ? '1 1 260px' : '1 1 100px' }}>
        <TwoLines main={<b>{name}</b>} sub={prices} />
      </Box>
      {row.scope === 'ARTICLE' && (
        <RupeeField
          {...field}
          autoFocus={isNew}
          label={t('wholesale.rates.special')}
          value={row.rate}
          onChange={(rate) => onChange(rate === null ? { rate } : { rate, discountBp: null })}
        />
      )}
      <ShareField
        {...field}
        inputRef={discount}
        label={t('wholesale.rates.less')}
        value={row.discountBp}
        onChange={(discountBp) => onChange(discountBp === null ? { discountBp } : { discountBp, rate: null })}
      />
      {edit && <DeleteButton onClick={onRemove} />}
    </Wrap>
  );
}

interface AdderProps {
  scope: 'BRAND' | 'CATEGORY';
  listed: string[];
  onAdd: (target: Target) => void;
}

function MasterAdder({ scope, listed, onAdd }: AdderProps) {
  const t = useT();
  const { brands, categories, categoryLabel } = useLookupMasters();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Categories are given their label as name, so that both kinds fit the same menu.
  const masters = scope === 'BRAND' ? brands : categories.map((one) => ({ id: one.id, name: categoryLabel(one) }));
  const choices = masters.filter(({ id }) => !listed.includes(id));
  // A click on an item first adds the row, then bubbles up to the menu, whose own onClick closes
  // it. The add button is disabled once all choices are listed.
  return (
    <div>
      <AddButton
        label={t(`wholesale.rates.add${scope}`)}
        disabled={choices.length === 0}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)} onClick={() => setAnchor(null)}>
        {choices.map(({ id, name }) => (
          <MenuItem key={id} onClick={() => onAdd({ refId: id, name })}>
            {name}
          </MenuItem>
        ))}
      </Menu>
    </div>
  );
}
