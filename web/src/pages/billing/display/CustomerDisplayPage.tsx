/*
 * Shows the customer the running bill, a thank-you once the sale is done, or a greeting when there
 * is neither. Each state arrives whole through followCustomerDisplay, and the page draws the
 * latest one without working out any amounts. A finished sale takes precedence over lines, so the
 * thank-you shows even if the state still holds them. Sizes come in pairs from the type helper, so
 * one layout serves narrow and wide windows.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useEffect, useRef, useState, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { followCustomerDisplay, type CustomerDisplayState } from './displayChannel.ts';

/** Type that is read from across the counter: its size in a narrow and in a wide window. */
const type = (narrow: number, wide: number, fontWeight = 400) => ({ fontSize: { xs: narrow, md: wide }, fontWeight });

const GUTTER = { px: { xs: 2, md: 5 } };
/**
 * The page lets long words break anywhere, so amounts need nowrap to stay in one piece.
 */
const AMOUNT = { ...TABULAR, whiteSpace: 'nowrap' };
const ROW = { display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 3 };

/** The window that faces the customer. It shows what the counter publishes, asks nothing and takes no input. */
export function CustomerDisplayPage() {
  const t = useT();
  // Undefined until something has been published; the window then greets under the app's name.
  const [state, setState] = useState<CustomerDisplayState>();
  // What followCustomerDisplay returns is handed to React as the cleanup, which runs when the page
  // is left.
  useEffect(() => followCustomerDisplay(setState), []);

  function body() {
    if (state?.done) return <ThankYou {...state.done} />;
    if (state && state.lines.length > 0) return <Bill {...state} />;
    return <Greeting text={t('billing.display.welcome')} />;
  }

  // Fixed to all four edges at the tooltip level, the top of the default MUI stacking order, so
  // the page covers whatever else the app draws.
  return (
    <Box
      sx={{
        position: 'fixed',
        inset: 0,
        zIndex: 'tooltip',
        display: 'flex',
        flexDirection: 'column',
        bgcolor: 'background.default',
        lineHeight: 1.25,
        overflowWrap: 'anywhere',
      }}
    >
      <Box
        component="h1"
        sx={{ ...GUTTER, ...type(22, 34, 800), m: 0, py: 2, color: 'common.white', bgcolor: THEME_COLOURS.brown }}
      >
        {state?.shopName || t('common.appName')}
      </Box>
      {body()}
    </Box>
  );
}

function Greeting({ text, children }: { text: string; children?: ReactNode }) {
  return (
    <Box sx={{ ...GUTTER, flexGrow: 1, display: 'grid', placeContent: 'center', gap: 2, textAlign: 'center' }}>
      <Box sx={{ ...type(30, 56, 800), color: THEME_COLOURS.brown }}>{text}</Box>
      {children}
    </Box>
  );
}

/**
 * The change line is left out at 0, as when the exact amount was paid.
 */
function ThankYou({ number, total, change }: NonNullable<CustomerDisplayState['done']>) {
  const t = useT();
  return (
    <Greeting text={t('billing.display.thanks')}>
      <Box sx={{ ...type(18, 28), color: 'text.secondary' }}>{t('billing.display.bill', { number })}</Box>
      <Box sx={{ ...type(44, 88, 800), ...AMOUNT }}>{formatRupees(total)}</Box>
      {change > 0 && (
        <Box sx={{ ...type(22, 40, 700), ...TABULAR, color: THEME_COLOURS.success }}>
          {t('billing.display.change', { amount: formatRupees(change) })}
        </Box>
      )}
    </Greeting>
  );
}

function Bill({ lines, discount, pairs, total }: CustomerDisplayState) {
  const t = useT();
  const list = useRef<HTMLUListElement>(null);
  // Nobody can scroll this window, so the pair that was scanned last is brought into view.
  useEffect(() => {
    // With three lines this takes children[2]; with none the index is -1, nothing is found and the
    // call is skipped. 'nearest' doesn't move a row that is already in full view. The effect
    // depends on the number of lines, so a new quantity on an existing line doesn't scroll the
    // list.
    list.current?.children[lines.length - 1]?.scrollIntoView({ block: 'nearest' });
  }, [lines.length]);

  // Only the list grows and scrolls, which keeps the totals in sight below it. Rows are keyed by
  // position, which is enough because they hold no state of their own. A quantity of 1 shows the
  // detail alone, and 2 adds × 2.
  return (
    <>
      <Box component="ul" ref={list} sx={{ ...GUTTER, flexGrow: 1, overflowY: 'auto', m: 0, listStyle: 'none' }}>
        {lines.map((line, index) => (
          <Box component="li" key={index} sx={{ ...ROW, py: 1.5, borderBottom: 1, borderColor: 'divider' }}>
            <div>
              <Box sx={type(18, 30, 700)}>{line.name}</Box>
              <Box sx={{ ...type(14, 22), color: THEME_COLOURS.muted }}>
                {line.qty > 1 ? `${line.detail} × ${line.qty}` : line.detail}
              </Box>
            </div>
            <Box sx={{ ...type(20, 34, 700), ...AMOUNT }}>{formatRupees(line.total)}</Box>
          </Box>
        ))}
      </Box>
      <Box sx={{ ...GUTTER, py: 2, bgcolor: 'common.white', borderTop: 3, borderColor: THEME_COLOURS.tan }}>
        {discount > 0 && (
          <Box sx={{ ...ROW, ...type(16, 26, 700), color: THEME_COLOURS.success }}>
            {t('billing.display.saved')}
            <Box sx={AMOUNT}>{formatRupees(discount)}</Box>
          </Box>
        )}
        <Box sx={ROW}>
          <Box sx={type(20, 36, 700)}>{t('billing.display.total', { count: pairs })}</Box>
          <Box sx={{ ...type(40, 84, 800), ...AMOUNT }}>{formatRupees(total)}</Box>
        </Box>
      </Box>
    </>
  );
}
