/*
 * Shows up to four large buttons for the commonest counter tasks, leaving out those the staff
 * member may not use. The list's order is the order of importance, as the first button left after
 * filtering is the filled one.
 */
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import PointOfSaleIcon from '@mui/icons-material/PointOfSale';
import StraightenIcon from '@mui/icons-material/Straighten';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useAllowedNavItems } from '#topics/navigation/menu.ts';

const NEW_PURCHASE = '/purchases/new';

/**
 * `as const` keeps the names as literals, so the message key built from each name stays a known
 * key.
 */
const QUICK_ACTIONS = [
  { name: 'bill', to: '/billing/new', icon: PointOfSaleIcon },
  { name: 'exchange', to: '/exchange', icon: SwapHorizIcon },
  { name: 'purchase', to: NEW_PURCHASE, icon: LocalShippingOutlinedIcon },
  { name: 'findSize', to: '/stock/find', icon: StraightenIcon },
] as const;

export function QuickActions() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const menu = useAllowedNavItems();
  // A new purchase is judged by the right to create one. The others must match a path in the
  // allowed menu exactly, so changing a path there without changing it here would drop the button.
  const actions = QUICK_ACTIONS.filter(({ to }) =>
    to === NEW_PURCHASE ? can('purchases', 'create') : menu.some(({ path }) => path === to),
  );
  // Must come before the columns, since repeat(0, …) is not valid CSS. With three actions a phone
  // shows two and one, and a wider screen shows three in a row.
  if (actions.length === 0) return null;
  const gridTemplateColumns = { xs: 'repeat(2, minmax(0, 1fr))', sm: `repeat(${actions.length}, minmax(0, 1fr))` };
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns, gap: { xs: 1, sm: 2 } }}>
      {actions.map(({ name, to, icon: Icon }, index) => (
        <Button
          key={name}
          component={Link}
          to={to}
          size="large"
          variant={index === 0 ? 'contained' : 'outlined'}
          startIcon={<Icon />}
          sx={{
            '&&': { minHeight: 52 },
            px: 1.5,
            overflowWrap: 'anywhere',
            bgcolor: index === 0 ? undefined : 'background.paper',
          }}
        >
          {t(`dashboard.quick.${name}`)}
        </Button>
      ))}
    </Box>
  );
}
