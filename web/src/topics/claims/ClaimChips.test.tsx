/*
 * Checks the words on the claim chips, above all where a status comes without its details.
 */
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ClaimStatusChip, SupplierClaimChip, WarrantyChip } from './ClaimChips.tsx';

// Each chip is wrapped in a function so that it renders as a component, where its hooks may run.
// Missing days read as 0, and days past the end lose their minus sign.
test.each([
  ['In warranty · 1 day left', () => <WarrantyChip warranty={{ status: 'IN', daysLeft: 1 }} />],
  ['In warranty · 0 days left', () => <WarrantyChip warranty={{ status: 'IN' }} />],
  ['Warranty over 40 days ago', () => <WarrantyChip warranty={{ status: 'OUT', daysLeft: -40 }} />],
  ['No warranty on this pair', () => <WarrantyChip warranty={{ status: 'NONE' }} />],
  ['Bill date not known', () => <WarrantyChip warranty={{}} />],
  ['Credit note given', () => <ClaimStatusChip status="RESOLVED" resolution="CREDIT" />],
  ['Settled', () => <ClaimStatusChip status="RESOLVED" />],
  ['', () => <SupplierClaimChip status="NA" />],
])('a chip reads %j', (text, Chip) => {
  expect(render(<Chip />).container.textContent).toBe(text);
});
