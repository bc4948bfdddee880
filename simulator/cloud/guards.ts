import { deviceOf, networkOf } from '../cloudWorld';
import { route } from '../routes';

/** The clients that a network's gateway guards: `guards` among its documents. */
route('GET', '/service/api/wim/conf/child_guard/guard_detail/group/:groupId', (ask) => ({
  list: networkOf(ask, ask.params.groupId).documents.guards ?? [],
}));

// A gateway's report of what its clients use: asked for, and read a moment later. `appUsage` among its documents.
route('POST', '/service/api/device/trigger/entry', (ask) => {
  deviceOf(ask, `${ask.query.sn}`).documents.usageAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/device/trigger/entry/status', (ask) => ({
  data: { triggerTime: deviceOf(ask, `${ask.query.sn}`).documents.usageAsked, state: 'FINISH' },
}));
route('GET', '/service/api/device/entry/user_app_info', (ask) => ({
  updateTime: ask.world.clock.now(),
  data: deviceOf(ask, `${ask.query.sn}`).documents.appUsage ?? [],
}));
