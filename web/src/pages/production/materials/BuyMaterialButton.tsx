/*
 * Links to the material purchase page, or shows nothing to staff who lack either the right to
 * create or the right to see costs. With a `materialId` the link carries it in the query and the
 * button is filled instead of outlined.
 */
import ShoppingCartOutlinedIcon from '@mui/icons-material/ShoppingCartOutlined';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useProductionRights } from '../kit/rights.ts';

export function BuyMaterialButton({ materialId }: { materialId?: string }) {
  const t = useT();
  const { canCreate, canSeeProductionCost } = useProductionRights();
  if (!canCreate || !canSeeProductionCost) return null;
  const to = materialId
    ? path`/production/materials/purchase?material=${materialId}`
    : '/production/materials/purchase';
  return (
    <Button
      variant={materialId ? 'contained' : 'outlined'}
      startIcon={<ShoppingCartOutlinedIcon />}
      component={Link}
      to={to}
    >
      {t('production.purchase.title')}
    </Button>
  );
}
