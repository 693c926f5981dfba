import type { ReactNode } from 'react';
import type { MessageKey } from '#platform/messageKeys.ts';

/** A card that another module adds to the customer page. */
export interface CustomerPanel {
  key: string;
  title: MessageKey;
  /** Lowest first; a panel without one comes last. */
  order?: number;
  render: (customerId: string) => ReactNode;
}

const customerPanelRegistry = new Map<string, CustomerPanel>();

/** A panel whose key is taken replaces the earlier one in its place. */
export function registerCustomerPanels(panels: readonly CustomerPanel[]): void {
  for (const panel of panels) customerPanelRegistry.set(panel.key, panel);
}

export function listCustomerPanels(): CustomerPanel[] {
  const rank = ({ order = Number.MAX_VALUE }: CustomerPanel) => order;
  return [...customerPanelRegistry.values()].toSorted((a, b) => rank(a) - rank(b));
}
