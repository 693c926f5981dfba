/*
 * A print button that opens a menu of paper sizes and passes the chosen size to the onPrint it was
 * given. The shop's settings decide the order of the sizes, and usePosting tracks the running job
 * so that the button stays off until it ends.
 */
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import type { WholesalePaper } from '#topics/print/wholesale/printKit.ts';
import { usePosting } from '#ui/usePosting.ts';

interface Props {
  /** The button is off without it, as while its document is loading. */
  onPrint: ((paper: WholesalePaper) => Promise<void>) | undefined;
  /**
   * Without a label the button uses the common word for print.
   */
  label?: string;
  variant?: 'contained' | 'outlined' | 'text';
}

/** Asks for the paper each time, offering the shop's own first. */
export function WholesalePrintButton({ onPrint, label, variant = 'outlined' }: Props) {
  const t = useT();
  const usual = useCurrentShop().data?.settings.invoiceTemplate;
  // Only a setting of A5 puts A5 first. While the shop is still loading usual is undefined, so A4
  // leads, as it does for any other setting. Both sizes are on offer in either case.
  const papers: WholesalePaper[] = usual === 'A5' ? ['A5', 'A4'] : ['A4', 'A5'];
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const printing = usePosting((paper: WholesalePaper) => onPrint?.(paper));
  return (
    <>
      <Button
        variant={variant}
        startIcon={<PrintOutlinedIcon />}
        aria-haspopup="menu"
        disabled={!onPrint || printing.busy}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {label ?? t('common.print')}
      </Button>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {papers.map((paper) => (
          <MenuItem
            key={paper}
            sx={{ '&&': { minHeight: 44 } }}
            onClick={() => {
              // The menu closes before the job starts, so it does not stay open over a slow print.
              setAnchor(null);
              void printing.run(paper);
            }}
          >
            {t(`wholesale.print.${paper}`)}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
