import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { trackSceneToNimbo } from '#/model/scene/config/sceneRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const messages = {
  PAGE_TOPO: '真实拓扑页停留事件',
  REFIND_TOPO: '真实拓扑点击重新发现事件',
  FINISH_TOPO: '真实拓扑完成事件',
};

/** Records a step of the search for the topology. `isOver`: the cloud has ended the search. */
export const trackDiscovery = (
  network: NetworkRecord,
  eventName: keyof typeof messages,
  isFirstEnter: boolean,
  data: object,
  isOver = false,
) => {
  const event = { uuid: getCreateNetUuid(), eventName, msg: messages[eventName], code: isFirstEnter || isOver ? 0 : 2 };
  trackSceneToNimbo(network, event, { startTime: Date.now(), ...data });
};
