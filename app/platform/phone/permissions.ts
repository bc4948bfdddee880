import { text } from '../texts';
import type { PermissionRequest, PermissionResult, PermissionType } from './types';

const nameOf = (type: PermissionType) => text(`authority.${type}`);

export const explanation = ({ type, tipTextPre }: PermissionRequest) =>
  text('authority.explanation', { purpose: tipTextPre, what: nameOf(type) });

export const answer = (type: PermissionType, granted: boolean): PermissionResult => ({
  success: granted,
  msg: granted ? '' : text('authority.refused', { what: nameOf(type) }),
});
