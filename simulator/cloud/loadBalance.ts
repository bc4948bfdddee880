import { devicesOf, networkOf, onlineStatus } from '../cloudWorld';
import { balanceGroupsOf, deleteBalanceGroups, putBalanceGroup } from '../device/loadBalance';
import { type CloudAsk, Refusal, route } from '../routes';

const PATH = '/service/api/hov/ap_lb/conf';

const controllerOf = (ask: CloudAsk) => {
  const devices = devicesOf(ask.world, networkOf(ask, ask.query.group_id));
  const controller = devices.find((device) => device.productType === 'DUX' && onlineStatus(ask.world, device) === 'ON');
  if (!controller) throw new Refusal(4005, 'The access controller is offline');
  return controller;
};

route('GET', PATH, (ask) => ({ groupInfo: balanceGroupsOf(controllerOf(ask)) }));

route('PUT', PATH, (ask) => {
  putBalanceGroup(controllerOf(ask), ask.body);
  return {};
});

route('DELETE', PATH, (ask) => {
  deleteBalanceGroups(controllerOf(ask), ask.body.groupNameList ?? []);
  return {};
});
