/*
 * Lists the panels this area adds to a customer's page, each with a key, a position, a title key
 * and a render function. The render functions are built by `lazyPanel`, which wraps a dynamic
 * import, so this list can be registered without pulling in the panels' own code.
 */
import { createElement, type ComponentType } from 'react';
import { scriptPart } from '#platform/scriptPart.ts';
import type { CustomerPanel } from '#topics/customers/panelRegistry.ts';

type Panel = ComponentType<{ customerId: string }>;

/** The list is registered at the start; a panel's code loads with the first customer page. */
function lazyPanel<Name extends string>(
  load: () => Promise<Record<NoInfer<Name>, Panel>>,
  name: Name,
): CustomerPanel['render'] {
  // `Part` is created once for each `lazyPanel` call, outside the render function. Created inside,
  // it would be a new component type at each render, and React would remount the panel and drop
  // its state. `Name` is inferred from the `name` argument alone, so a name the module does not
  // export fails the type check.
  const { Part } = scriptPart(async () => (await load())[name]);
  return (customerId) => createElement(Part, { customerId });
}

/**
 * Shared by the three panels that live in one module; repeated imports of it resolve to the same
 * loaded module.
 */
const listPanels = () => import('./listPanels.tsx');

export const CRM_CUSTOMER_PANELS: CustomerPanel[] = [
  {
    key: 'footSizes',
    order: 10,
    title: 'crm.family.title',
    render: lazyPanel(() => import('../family/FamilySizesPanel.tsx'), 'FamilySizesPanel'),
  },
  {
    key: 'specialOrders',
    order: 20,
    title: 'crm.orders.title',
    render: lazyPanel(listPanels, 'CustomerSpecialOrdersPanel'),
  },
  { key: 'claims', order: 30, title: 'claims.title', render: lazyPanel(listPanels, 'CustomerClaimsPanel') },
  { key: 'repairJobs', order: 40, title: 'repair.title', render: lazyPanel(listPanels, 'CustomerRepairJobsPanel') },
];
