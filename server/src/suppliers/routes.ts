import type { SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import {
  oneSupplierQuery,
  saveSupplierRequest,
  type SupplierAccountEntry,
  type SupplierDuesReport,
  type SupplierLedgerView,
  type SupplierListEntry,
  supplierListQuery,
  supplierOpeningRequest,
  supplierPayment,
} from '@mirvo/domain/api/suppliers.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { get, post } from '#core/route.ts';
import { searchSource } from '#core/searchSources.ts';
import { paySupplier, setSupplierOpening, supplierStatement } from './account.ts';
import { supplierDues } from './dues.ts';
import { findSuppliers, suppliers, supplierView } from './records.ts';
import { supplierMoney } from './rights.ts';
import { saveSupplier } from './saveSupplier.ts';

get(
  '/suppliers',
  { right: ['purchases', 'view'], query: supplierListQuery, hide: { cost: ['MONEY'] } },
  ({ shop, query }): SupplierListEntry[] => {
    const balances = supplierLedger.balancesByParty(shop);
    return suppliers
      .list(shop, { where: query, orderBy: 'name' })
      .map((supplier) => ({ supplier: supplierView(supplier), balances: balances.get(supplier.id) ?? { MONEY: 0 } }));
  },
);

post('/suppliers', { right: ['purchases', 'create'], body: saveSupplierRequest, once: 'contents' }, ({ shop, body }) =>
  saveSupplier(shop, body),
);

const accountRow = ({
  partyId,
  account,
  dueDate,
  createdAt,
  staffId,
  staffName,
  reversalOf,
  ...entry
}: SupplierLedgerEntry): SupplierAccountEntry => entry;

get('/suppliers/:id/ledger', { right: supplierMoney('view') }, ({ shop, params }): SupplierLedgerView => ({
  supplier: supplierView(suppliers.get(shop, params.id)),
  balances: supplierLedger.balances(shop, params.id),
  entries: supplierStatement(shop, params.id).map(accountRow),
}));

post(
  '/suppliers/:id/opening',
  { right: { any: [supplierMoney('create'), supplierMoney('edit')] }, body: supplierOpeningRequest },
  ({ shop, params, body }) => setSupplierOpening(shop, params.id, body.amount),
);

post(
  '/suppliers/:id/payments',
  { right: supplierMoney('create'), body: supplierPayment, once: true },
  ({ shop, params, body }) => paySupplier(shop, params.id, body),
);

get(
  '/purchases/dues',
  { right: supplierMoney('view'), query: oneSupplierQuery },
  ({ shop, query }): SupplierDuesReport => {
    const { rows, totals } = supplierDues(shop, query.supplierId);
    return { rows: rows.map(({ balance, supplier: { id }, ...dues }) => ({ ...dues, supplier: { id } })), totals };
  },
);

searchSource({
  type: 'SUPPLIER',
  right: ['purchases', 'view'],
  find: (shop, text, limit) => findSuppliers(shop, text, limit, ['SUPPLIER']),
});
