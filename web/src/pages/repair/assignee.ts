import type { AssignRepairRequest } from '@mirvo/domain/api/repair.ts';

// One select offers staff and karigars, so its values say which list an id is from. The empty code is nobody.

export function repairAssigneeCode({ assignedStaffId, karigarId }: AssignRepairRequest): string {
  if (assignedStaffId) return `S:${assignedStaffId}`;
  return karigarId ? `K:${karigarId}` : '';
}

export function parseRepairAssignee(code: string): AssignRepairRequest {
  if (code.startsWith('S:')) return { assignedStaffId: code.slice(2) };
  return code.startsWith('K:') ? { karigarId: code.slice(2) } : {};
}
