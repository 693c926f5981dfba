/*
 * Draws the chips under a bill line. Some only inform, such as the offer given; others change the
 * item. The chips keep no copy of the item's values: a press sends the changed field through
 * onChange, and the chip looks different once the item comes back with it. The choices from a list
 * share MenuChip, whose only state is its open menu.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { type ReactNode, useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { Salesman } from '#topics/billing/salesmen.ts';
import type { BillCartItem, LineChange } from '#topics/cart/cart.ts';
import type { BillPreviewLine } from '#topics/cart/pricing.ts';
import { joinParts } from '#ui/format.ts';
import { namedOptions, type Option, withEmpty } from '#ui/options.ts';
import { chooseAndGoOn } from '#ui/OptionSelect.tsx';
import { OldestStockHint } from './OldestStockHint.tsx';

interface Props {
  item: BillCartItem;
  line: BillPreviewLine | undefined;
  showOldest: boolean;
  salesmen: Salesman[];
  /**
   * With no members the chip for choosing one is left out altogether.
   */
  family: FamilyMember[];
  /**
   * A warning about a price below cost gives away something of the cost, so it is drawn only when
   * this is set.
   */
  seeCost: boolean;
  /**
   * Gets just the field that changes, not the whole item. The toggles send the opposite of the
   * value last drawn.
   */
  onChange: (change: LineChange) => void;
}

export function LineChips({ item, line, showOldest, salesmen, family, seeCost, onChange }: Props) {
  const t = useT();
  // The old MRP is offered only where it differs from the present one. With an MRP of 999, an old
  // one of 899 and an oldMrpQty of 0, the chip appears only once the line is marked as seconds.
  const { v, oldMrp, seconds } = item;
  // The count is of the good pairs. What the others bear, the server knows.
  const hasOldPairs = Boolean(v.oldMrp) && v.oldMrp !== v.mrp && (v.oldMrpQty > 0 || seconds);
  // An id that is not in the list finds nobody. The chip then reads as if no member were chosen,
  // though the item keeps its id.
  const member = family.find(({ id }) => id === item.familyMemberId);
  return (
    <div className="chips">
      {line?.offerName && (
        <span className="chip offer success">{`${line.offerName} − ${formatRupees(line.offerDiscount, 0)}`}</span>
      )}
      {hasOldPairs && (
        <button
          className={oldMrp ? 'chip filled' : 'chip'}
          aria-pressed={oldMrp}
          onClick={() => onChange({ oldMrp: !oldMrp })}
        >
          {t('billing.line.oldMrp', { mrp: formatRupees(v.oldMrp, 0) })}
        </button>
      )}
      {(seconds || (v.seconds ?? 0) > 0) && (
        <button
          className={seconds ? 'chip warning' : 'chip'}
          aria-pressed={seconds}
          onClick={() => onChange({ seconds: !seconds })}
        >
          {t('billing.line.seconds')}
        </button>
      )}
      <MenuChip
        className="chip salesman"
        options={namedOptions(salesmen)}
        value={item.salesmanId}
        onChoose={(salesmanId) => onChange({ salesmanId })}
      >
        {salesmen.find(({ id }) => id === item.salesmanId)?.name ?? t('billing.line.salesman')}
      </MenuChip>
      {family.length > 0 && (
        <MenuChip
          className={member ? 'chip filled' : 'chip'}
          options={withEmpty(
            t('billing.line.forNobody'),
            family.map(({ id, name, sizeUk }) => ({ value: id, label: joinParts(name, sizeUk) })),
          )}
          value={item.familyMemberId}
          onChoose={(id) => onChange({ familyMemberId: id || null })}
        >
          {member ? t('billing.line.forMember', { name: member.name }) : t('billing.line.billFor')}
        </MenuChip>
      )}
      {seeCost && line?.belowCost && <span className="chip warning">{t('billing.line.belowCost')}</span>}
      {showOldest && <OldestStockHint variantId={v.variantId} />}
    </div>
  );
}

interface MenuChipProps {
  options: Option<string>[];
  /**
   * With null no named option is marked. The family chip turns an empty choice back into null, so
   * a line for nobody does not hold an empty id.
   */
  value: string | null;
  onChoose: (value: string) => void;
  className: string;
  children: ReactNode;
}

function MenuChip({ options, value, onChoose, className, children }: MenuChipProps) {
  // The pressed button serves as the place to open the menu and as the sign that it is open. Back
  // at null the menu is unmounted, so a long bill does not carry closed menus for its lines.
  const [anchor, setAnchor] = useState<Element | null>(null);
  return (
    <>
      <button className={className} aria-haspopup="menu" onClick={(event) => setAnchor(event.currentTarget)}>
        {children}
      </button>
      {anchor && (
        <Menu open anchorEl={anchor} onClose={() => setAnchor(null)}>
          {options.map((option) => (
            <MenuItem
              key={option.value}
              selected={option.value === (value ?? '')}
              onKeyDown={chooseAndGoOn}
              onClick={() => {
                setAnchor(null);
                // Choosing the option that is already marked calls this as well, so the receiver
                // must bear a change that alters nothing.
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
