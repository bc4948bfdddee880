import { Urls } from '#/core/constants/Urls';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import { cloudCall, failText } from '#/services/cloud/cloudCall';
import { SWITCH_TIMEOUT_MS, switchWrite } from './calls';

const { nimboPath } = Urls;

/** DHCP snooping: DHCP servers may answer only from the trusted ports. */
type Snooping = { enable: boolean; option82?: boolean; trustPorts: { alias: string }[] };

export const getDhcpsnoopingConf = cloudCall(
  (sn: string): CloudRequest<Snooping> => ({
    method: 'GET',
    route: nimboPath.dhcpsnoopingConf(sn),
    timeout: SWITCH_TIMEOUT_MS,
    mayLack: ['trustPorts'],
    failure: failText('utils.getSwDhcpFail'),
  }),
  ({ code, msg, enable, option82, trustPorts }) => ({ code, msg, enable, option82, trustPorts }),
);

/** Unlike in the read, `trustPorts` are plain aliases. */
export const putDhcpsnoopingConf = switchWrite(
  'utils.dhcpConfFail',
  (data: { enable: boolean; option82?: boolean; trustPorts: string[] }, sn: string) => ({
    method: 'PUT',
    route: nimboPath.dhcpsnoopingConf(sn),
    data,
    quiet: true,
  }),
);
