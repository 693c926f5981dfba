/*
 * Wraps the fields of an offer or coupon in a dialog that fits the user's rights. Those who may
 * save get a FormDialog with submit, while others see the same fields in a plain AppDialog that
 * has no way to save. Deleting has its own right and goes through a second, confirming dialog on
 * top.
 */
import Button from '@mui/material/Button';
import { useState, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import type { FormSource } from '#ui/useForm.ts';

interface Props {
  title: string;
  maxWidth?: 'xs' | 'sm';
  canSave: boolean;
  onSave: () => Promise<unknown>;
  /** Given for a record that exists. */
  removal?: { question: string; run: () => Promise<unknown> };
  source?: FormSource;
  onClose: () => void;
  children: ReactNode;
}

/**
 * Used after saving and after deleting alike, so both refresh the same queries.
 */
const REFRESH = [['offers']];

/** The frame of an offer's or a coupon's form. It offers saving and deleting only to those who may. */
export function OfferFormDialog({ canSave, onSave, source, removal, children, ...frame }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [deleting, setDeleting] = useState(false);
  // Built once and placed in either frame, so a user who may delete but not edit still gets the
  // button.
  const deleteButton = removal && can('offers', 'delete') && (
    <Button color="error" onClick={() => setDeleting(true)}>
      {t('common.delete')}
    </Button>
  );

  // The presence of removal also tells an existing record from a new one, and so picks the 'edit'
  // or the 'create' right. A successful delete closes the whole form, whereas closing the
  // confirmation only resets deleting.
  return (
    <>
      {can('offers', removal ? 'edit' : 'create') ? (
        <FormDialog
          {...frame}
          canSubmit={canSave}
          onSubmit={onSave}
          source={source}
          success={t('common.saved')}
          refresh={REFRESH}
          errorText={billingErrorText}
          footer={deleteButton}
        >
          {children}
        </FormDialog>
      ) : (
        <AppDialog
          {...frame}
          actions={
            <>
              {deleteButton}
              <Button onClick={frame.onClose}>{t('common.cancel')}</Button>
            </>
          }
        >
          {children}
        </AppDialog>
      )}
      {removal && deleting && (
        <ConfirmDialog
          danger
          title={removal.question}
          confirmLabel={t('common.delete')}
          onConfirm={removal.run}
          success={t('common.deleted')}
          refresh={REFRESH}
          onSuccess={frame.onClose}
          onClose={() => setDeleting(false)}
        />
      )}
    </>
  );
}
