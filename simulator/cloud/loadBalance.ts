/*
 * Passes the reading, changing and deleting of balance groups on to a network's access controller.
 * The controller is looked up anew for each request, so the routes refuse with 4005 while none is
 * online.
 */
import { devicesOf, networkOf, onlineStatusOf } from '../cloudWorld';
import { balanceGroupsOf, deleteBalanceGroups, putBalanceGroup } from '../device/loadBalance';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';

const PATH = '/service/api/hov/ap_lb/conf';

const controllerOf = (request: SimulatedCloudRequest) => {
  const devices = devicesOf(request.world, networkOf(request, request.query.group_id));
  // An offline controller is passed over if a later one is online.
  const controller = devices.find(
    (device) => device.productType === 'DUX' && onlineStatusOf(request.world, device) === 'ON',
  );
  if (!controller) throw new Refusal(4005, 'The access controller is offline');
  return controller;
};

route('GET', PATH, (request) => ({ groupInfo: balanceGroupsOf(controllerOf(request)) }));

route('PUT', PATH, (request) => {
  putBalanceGroup(controllerOf(request), request.body);
  return {};
});

route('DELETE', PATH, (request) => {
  deleteBalanceGroups(controllerOf(request), request.body.groupNameList ?? []);
  return {};
});
