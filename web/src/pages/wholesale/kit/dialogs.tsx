import type { ComponentProps } from 'react';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { WHOLESALE } from '../api.ts';
import { wholesaleErrorText } from '../frame/WholesaleErrorBox.tsx';

/** A form whose save renews every wholesale screen. */
export function WholesaleDialog<Result>(props: ComponentProps<typeof FormDialog<Result>>) {
  return <FormDialog refresh={WHOLESALE} errorText={wholesaleErrorText} {...props} />;
}

/** Asks before a step that cannot be taken back. */
export function DangerDialog<Result>(props: ComponentProps<typeof ConfirmDialog<Result>>) {
  return <ConfirmDialog danger refresh={WHOLESALE} {...props} />;
}
