import type { FamilyMember } from '@mirvo/domain/api/customers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import LocalOfferIcon from '@mui/icons-material/LocalOfferOutlined';
import PersonIcon from '@mui/icons-material/PersonOutlined';
import Chip, { type ChipProps } from '@mui/material/Chip';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import type { Salesman } from '#billing/salesmen.ts';
import type { BillCartItem, LineChange } from '#cart/cart.ts';
import type { BillPreviewLine } from '#cart/pricing.ts';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { namedOptions, type Option, withEmpty } from '#ui/options.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TONE_COLOURS } from '#ui/tones.ts';
import { OldestStockHint } from './OldestStockHint.tsx';

interface Props {
  item: BillCartItem;
  line: BillPreviewLine | undefined;
  selected: boolean;
  salesmen: Salesman[];
  family: FamilyMember[];
  seeCost: boolean;
  onChange: (change: LineChange) => void;
}

const OFFER_STYLE = { backgroundColor: TONE_COLOURS.success.bg, color: TONE_COLOURS.success.fg };

export function LineChips({ item, line, selected, salesmen, family, seeCost, onChange }: Props) {
  const t = useT();
  const { v } = item;
  const hasOldPairs = v.oldMrp && v.oldMrp !== v.mrp && (v.oldMrpQty ?? 0) > 0;
  const member = family.find(({ id }) => id === item.familyMemberId);
  return (
    <div className="chips">
      {line?.offerName && (
        <Chip
          size="small"
          icon={<LocalOfferIcon color="inherit" />}
          label={`${line.offerName} − ${formatRupees(line.offerDiscount, 0)}`}
          style={OFFER_STYLE}
        />
      )}
      {Boolean(hasOldPairs) && (
        <ToggleChip
          label={t('billing.line.oldMrp', { mrp: formatRupees(v.oldMrp, 0) })}
          color="primary"
          on={item.oldMrp}
          onClick={() => onChange({ oldMrp: !item.oldMrp })}
        />
      )}
      {(item.seconds || (v.seconds ?? 0) > 0) && (
        <ToggleChip
          label={t('billing.line.seconds')}
          color="warning"
          on={item.seconds}
          onClick={() => onChange({ seconds: !item.seconds })}
        />
      )}
      <MenuChip
        icon={<PersonIcon />}
        label={salesmen.find(({ id }) => id === item.salesmanId)?.name ?? t('billing.line.salesman')}
        options={namedOptions(salesmen)}
        value={item.salesmanId ?? ''}
        onChoose={(salesmanId) => onChange({ salesmanId })}
      />
      {family.length > 0 && (
        <MenuChip
          label={member ? t('billing.line.forMember', { name: member.name }) : t('billing.line.billFor')}
          variant={member ? 'filled' : 'outlined'}
          options={withEmpty(
            t('billing.line.forNobody'),
            family.map(({ id, name, sizeUk }) => ({ value: id, label: joinParts(name, sizeUk) })),
          )}
          value={item.familyMemberId ?? ''}
          onChoose={(id) => onChange({ familyMemberId: id || null })}
        />
      )}
      {seeCost && line?.belowCost && <ToneChip tone="warning" label={t('billing.line.belowCost')} />}
      {selected && <OldestStockHint variantId={v.variantId} />}
    </div>
  );
}

function ToggleChip({ on, color, ...chip }: Pick<ChipProps, 'label' | 'color' | 'onClick'> & { on: boolean }) {
  return (
    <Chip
      {...chip}
      size="small"
      aria-pressed={on}
      variant={on ? 'filled' : 'outlined'}
      color={on ? color : 'default'}
    />
  );
}

interface MenuChipProps extends Pick<ChipProps, 'label' | 'icon' | 'variant'> {
  options: Option<string>[];
  value: string;
  onChoose: (value: string) => void;
}

function MenuChip({ options, value, onChoose, variant = 'outlined', ...chip }: MenuChipProps) {
  const [anchor, setAnchor] = useState<Element | null>(null);
  return (
    <>
      <Chip
        {...chip}
        size="small"
        variant={variant}
        aria-haspopup="menu"
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      {anchor && (
        <Menu open anchorEl={anchor} onClose={() => setAnchor(null)}>
          {options.map((option) => (
            <MenuItem
              key={option.value}
              selected={option.value === value}
              onClick={() => {
                setAnchor(null);
                onChoose(option.value);
              }}
            >
              {option.label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
