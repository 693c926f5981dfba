/*
 * Imports the approval dialog only on demand, and offers its loader and its component separately.
 */
import { scriptPart } from '#platform/scriptPart.ts';

const dialog = scriptPart(async () => (await import('./ApprovalDialog.tsx')).ApprovalDialog);

export const loadApproval = dialog.load;
export const ApprovalDialog = dialog.Part;
