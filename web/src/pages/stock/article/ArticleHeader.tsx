/*
 * Shows the article's title and the buttons for changing it, each depending on the rights of the
 * staff member. Stock, MRP and clearance open a dialog, editing and labels lead to other pages,
 * and the remaining status changes are sent at once from a menu. One state value says which dialog
 * is open, and the request for a status change is held here rather than in the menu. That way its
 * error can be shown below the header after the menu has closed.
 */
import type { Article, ArticleSaveRequest } from '@mirvo/domain/api/articles.ts';
import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown';
import Button from '@mui/material/Button';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import { Link } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { labelsLinkForArticle } from '#topics/footwear/articles.ts';
import { ArticleStatusChip } from '#topics/footwear/ArticleStatusChip.tsx';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { updateArticle } from '../api.ts';
import { ClearanceDialog } from '../ClearanceDialog.tsx';
import { StockAdjustDialog } from '../counts/StockAdjustDialog.tsx';
import { useMaySetStock } from '../rights.ts';
import { MrpChangeDialog } from './MrpChangeDialog.tsx';

/** The article's name with all that can be done to it as a whole. */
export function ArticleHeader({ article, locationId }: { article: Article; locationId: string | null }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // A right of its own, apart from that of editing stock. The button it shows speaks of opening
  // stock until the article has a `firstStockedOn`, and of a correction after that.
  const maySetStock = useMaySetStock();
  const { brandName, categoryName } = useLookupMasters();
  // One value for all three dialogs, so two can never be open together. A closed dialog is
  // unmounted and loses what was typed.
  const [dialog, setDialog] = useState<'stock' | 'mrp' | 'clearance' | null>(null);
  const { id, status } = article;
  const mayEdit = can('stock', 'edit');
  // What all the dialogs need; the stock dialog also gets the location on screen.
  const inDialog = { article, onClose: () => setDialog(null) };
  // Sends only the fields in the request, and the others keep their values. On that rests the
  // menu's choice of what to send.
  const statusChange = usePosting((request: ArticleSaveRequest) => updateArticle(id, request), {
    inline: true,
    success: t('common.saved'),
    refresh: stockKeys(id),
  });

  return (
    <>
      <PageHeader
        back="/stock"
        title={
          <TitleWithChips title={joinParts(article.articleNo, article.name)}>
            {status !== 'ACTIVE' && <ArticleStatusChip status={status} />}
          </TitleWithChips>
        }
        subtitle={joinParts(
          brandName(article.brandId),
          categoryName(article.categoryId),
          status === 'ACTIVE' && t('stock.status.ACTIVE'),
        )}
        actions={
          <>
            {maySetStock && (
              <Button variant="contained" onClick={() => setDialog('stock')}>
                {t(article.firstStockedOn ? 'stock.detail.correctStock' : 'stock.detail.openingStock')}
              </Button>
            )}
            {mayEdit && (
              <Button variant="outlined" component={Link} to={path`/stock/${id}/edit`}>
                {t('common.edit')}
              </Button>
            )}
            {mayEdit && (
              <Button variant="outlined" onClick={() => setDialog('mrp')}>
                {t('stock.mrp.title')}
              </Button>
            )}
            {can('labels') && (
              <Button variant="outlined" component={Link} to={labelsLinkForArticle(id)}>
                {t('stock.printLabels')}
              </Button>
            )}
            {mayEdit && (
              <StatusMenu status={status} onChange={statusChange.run} onClearance={() => setDialog('clearance')} />
            )}
          </>
        }
      />
      <ErrorAlert error={statusChange.error} />
      {dialog === 'stock' && <StockAdjustDialog {...inDialog} locationId={locationId} />}
      {dialog === 'mrp' && <MrpChangeDialog {...inDialog} />}
      {dialog === 'clearance' && <ClearanceDialog {...inDialog} />}
    </>
  );
}

interface StatusMenuProps {
  status: Article['status'];
  /**
   * Making an article active sends `clearancePrice` as null along with the status, because a field
   * left out would keep the old price. Discontinuing sends the status alone, so the price is not
   * touched.
   */
  onChange: (request: ArticleSaveRequest) => unknown;
  /**
   * Separate from `onChange`, since clearance goes through a dialog and is not sent straight from
   * the menu.
   */
  onClearance: () => void;
}

/**
 * Offers only the steps that lead somewhere. An ACTIVE article can go to clearance or be
 * discontinued, a DISCONTINUED one can become active or go to clearance, and one in CLEARANCE has
 * all three entries, with the clearance entry worded as a change.
 */
function StatusMenu({ status, onChange, onClearance }: StatusMenuProps) {
  const t = useT();
  // The button that was clicked, which serves both as the place to open at and as the sign that
  // the menu is open.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Also set as the click handler of the whole menu: a click on an entry runs the entry's own
  // handler first and then bubbles up to this, so the entries need not close it themselves.
  const close = () => setAnchor(null);
  return (
    <>
      <Button
        variant="outlined"
        aria-haspopup="menu"
        endIcon={<ArrowDropDownIcon />}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {t('stock.detail.changeStatus')}
      </Button>
      {anchor && (
        <Menu open anchorEl={anchor} onClose={close} onClick={close}>
          {status !== 'ACTIVE' && (
            <MenuItem onClick={() => onChange({ status: 'ACTIVE', clearancePrice: null })}>
              {t('stock.detail.makeActive')}
            </MenuItem>
          )}
          <MenuItem onClick={onClearance}>
            {t(status === 'CLEARANCE' ? 'stock.detail.changeClearance' : 'stock.clearance.move')}
          </MenuItem>
          {status !== 'DISCONTINUED' && (
            <MenuItem onClick={() => onChange({ status: 'DISCONTINUED' })}>{t('stock.detail.discontinue')}</MenuItem>
          )}
        </Menu>
      )}
    </>
  );
}
