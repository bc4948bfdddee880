import { Constant } from '#/core/constants/Constant';
import { NetSceneSmart } from '#/features/smartScene';
import { isVU32VanloVUExist } from '#/model/catalog/deviceKinds';
import { hasSkill } from '#/model/skills/skillNames';
import { useNetworkState } from '../../networkPage/networkState';
import type { Toolbox } from '../../toolbox/Toolbox';
import { useUplink } from '../../widgets/useUplink';
import { planAll } from '../planAll';

/**
 * Shows the plan of a network, a list of all its Wi-Fis and wired networks. It is read from the cloud once the devices
 * are known.
 */
export function NetworkPlan({ toolbox }: { toolbox: Toolbox }) {
  const { network, fromNimbo } = toolbox;
  const { dataUpdatedAt } = useNetworkState(network, fromNimbo).query;
  const { cloudFault } = useUplink({ network, fromNimbo });
  const canHavePlan = !Constant.isIntlVersion() || isVU32VanloVUExist(network);
  if (!dataUpdatedAt || cloudFault || !canHavePlan) return null;
  const mayPlanAll = hasSkill(network.skills, 'sceneGateWay');
  return (
    <NetSceneSmart
      network={network}
      fromNimbo={fromNimbo}
      onPlanAll={mayPlanAll ? () => planAll(toolbox) : undefined}
    />
  );
}
