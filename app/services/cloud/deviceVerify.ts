import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** A device whose password the cloud could not check, and why. */
export type UnverifiedDevice = {
  sn: string;
  productClass: string;
  productType: string;
  status: 'UNVERIFIED' | 'VERIFIED_PWD_ERR' | 'VERIFIED_DEFAULT' | 'VERIFIED_EMPTY' | 'UNVERIFIED_PWD_EMPTY';
};

const slow = { timeout: 30000, wait: 30000, quiet: true };

export const getGwVerifyList = cloudCall(
  (
    groupId: GroupId,
    { pageIndex, pageSize }: { pageIndex: number; pageSize: number },
  ): CloudRequest<{ list: UnverifiedDevice[] }> => ({
    method: 'GET',
    route: route`/service/api/device_verify/list?group_id=${groupId}&page_size=${pageSize}&page_index=${pageIndex}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** Tells the cloud the device's password once more. */
export const reEnterVerifyPassword = cloudCall(
  ({
    sn = '',
    userName = DEVICE_ADMIN_USER,
    userPassword = '',
  }: Partial<Record<'sn' | 'userName' | 'userPassword', string>>) => ({
    method: 'PUT',
    route: '/service/api/device_verify?access_token=',
    data: { sn, userName, userPassword },
    ...slow,
  }),
);
