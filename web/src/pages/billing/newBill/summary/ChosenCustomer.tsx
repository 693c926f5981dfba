/*
 * Shows the customer who is on the bill, with a button to take them off again. What they owe or
 * have to their credit follows once the preview has it, then the members of their family with shoe
 * sizes. It holds no state: the data comes in as props, and removing is left to the caller.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import CloseIcon from '@mui/icons-material/Close';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import type { CartCustomer } from '#topics/cart/cart.ts';
import { joinParts } from '#ui/format.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { TABULAR } from '#ui/theme.ts';
import { type Tone, TONE_COLOURS } from '#ui/tones.ts';

/**
 * The customer comes from the cart, but info comes from the preview and may be null; the name then
 * stands without balances. An empty family leaves out its whole box, caption included.
 */
interface Props {
  customer: CartCustomer;
  info: PreviewCustomer | null;
  family: FamilyMember[];
  onRemove: () => void;
}

/**
 * Balances draws its box even when no tile qualifies. Without the rule for :empty, that box could
 * still claim a gap in a parent that spaces its children.
 */
const WRAPPING = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.75, '&:empty': { display: 'none' } };

export function ChosenCustomer({ customer, info, family, onRemove }: Props) {
  const t = useT();
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', mt: -0.75, mr: -1 }}>
        <Box sx={{ overflowWrap: 'anywhere' }}>
          <Typography sx={{ fontWeight: 700 }}>{customer.name}</Typography>
          <Typography variant="body2" color="textSecondary">
            {joinParts(customer.phone, customer.city)}
          </Typography>
        </Box>
        <IconAction label={t('billing.customer.remove')} icon={CloseIcon} onClick={onRemove} />
      </Box>
      {info && <Balances info={info} />}
      {family.length > 0 && (
        <Box sx={WRAPPING}>
          <Typography variant="caption" color="textSecondary">
            {t('billing.customer.family')}
          </Typography>
          {family.map(({ id, name, sizeUk }) => (
            <Chip
              key={id}
              size="small"
              variant="outlined"
              label={
                sizeUk ? (
                  <>
                    {name} · <strong>{sizeUk}</strong>
                  </>
                ) : (
                  name
                )
              }
            />
          ))}
        </Box>
      )}
    </>
  );
}

/**
 * Only amounts above zero get a tile. With 500 of UDHAAR and nothing else there is one tile, in
 * the warning tone as it is money owed; with all at zero the box is empty and hides itself. Points
 * also need loyalty to be enabled, and are formatted as a count, not as rupees.
 */
function Balances({ info: { balances, loyalty } }: { info: PreviewCustomer }) {
  const t = useT();
  const { UDHAAR: udhaar, ADVANCE: advance, CREDIT_NOTE: creditNote } = balances;
  return (
    <Box sx={WRAPPING}>
      {udhaar > 0 && <Tile label={t('billing.customer.udhaar')} value={formatRupees(udhaar, 0)} tone="warning" />}
      {advance > 0 && <Tile label={t('billing.customer.advance')} value={formatRupees(advance, 0)} />}
      {creditNote > 0 && <Tile label={t('billing.customer.creditNote')} value={formatRupees(creditNote, 0)} />}
      {loyalty.enabled && loyalty.balance > 0 && (
        <Tile label={t('billing.customer.points')} value={formatCount(loyalty.balance)} />
      )}
    </Box>
  );
}

/**
 * The value is a block, so it stands below its label. The explicit space keeps the two apart in
 * the text that is read out or copied.
 */
function Tile({ label, value, tone = 'accent' }: { label: string; value: string; tone?: Tone }) {
  const { bg, fg } = TONE_COLOURS[tone];
  return (
    <Box sx={{ px: 1.25, py: 0.5, borderRadius: '8px', bgcolor: bg, color: fg, fontSize: 12, lineHeight: 1.35 }}>
      {label}{' '}
      <Box component="strong" sx={{ display: 'block', ...TABULAR, fontSize: 15 }}>
        {value}
      </Box>
    </Box>
  );
}
