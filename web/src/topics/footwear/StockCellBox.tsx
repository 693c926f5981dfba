/*
 * Draws one size's count in the tone of its stock status, with small marks for further counts and
 * a badge for pairs at an old price. It is a button only when `onClick` is given.
 */
import type { StockCell } from '@mirvo/domain/api/articles.ts';
import Box from '@mui/material/Box';
import { useId } from 'react';
import { useT } from '#platform/messages.ts';
import { MARK_COLOUR, STOCK_MARKS, STOCK_TONES } from './stockTones.ts';

interface Props {
  cell: StockCell;
  label: string;
  onClick?: () => void;
}

const MARKS = {
  display: 'flex',
  flexWrap: 'wrap',
  justifyContent: 'center',
  columnGap: 0.5,
  pb: 0.25,
  fontSize: 10,
  '& > span': { display: 'flex', alignItems: 'center' },
};
/**
 * Placed against the nearest positioned ancestor, which this component's own styles do not set up.
 * The line height equals the height, which centres the sign.
 */
const OLD_MRP_BADGE = {
  position: 'absolute',
  top: -3,
  right: -3,
  width: 14,
  height: 14,
  borderRadius: '50%',
  bgcolor: MARK_COLOUR,
  color: 'common.white',
  fontSize: 9,
  lineHeight: '14px',
};

/** One cell of `StockGrid`, whose frame gives it its shape. */
export function StockCellBox({ cell, label, onClick }: Props) {
  const t = useT();
  const countId = useId();
  // A count of zero gets no mark.
  const marks = STOCK_MARKS.filter(({ key }) => cell[key] > 0);
  // A size that is not made shows a dash without tone, marks or badge, whatever its counts.
  const look = cell.made
    ? { className: 'cell', style: { ...STOCK_TONES[cell.status], borderColor: 'transparent' } }
    : { className: 'cell absent' };
  const content = (
    <>
      <span id={countId}>{cell.made ? cell.qty : '–'}</span>
      {cell.made && marks.length > 0 && (
        <Box component="span" sx={MARKS}>
          {marks.map(({ key, Icon, color }) => (
            <span key={key} style={{ color }}>
              <Icon titleAccess={t(`footwear.marks.${key}`)} sx={{ fontSize: 11 }} />
              {cell[key]}
            </span>
          ))}
        </Box>
      )}
      {cell.made && cell.oldMrpQty > 0 && (
        <Box component="span" title={t('footwear.marks.oldMrp')} sx={OLD_MRP_BADGE}>
          ₹
        </Box>
      )}
    </>
  );
  // `aria-label` replaces the button's content as its name, so the count is tied on as the
  // description.
  return onClick ? (
    <button type="button" {...look} aria-label={label} aria-describedby={countId} onClick={onClick}>
      {content}
    </button>
  ) : (
    <div {...look} role="group" aria-label={label}>
      {content}
    </div>
  );
}
