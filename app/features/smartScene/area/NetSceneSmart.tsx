import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { needGoToLogin } from '#/features/account';
import { isLedByHomeRouter } from '#/model/devices/leader';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { BusinessRows } from './BusinessRows';
import { PlanObstacle } from './PlanObstacle';
import { planKey, readPlan } from './readPlan';
import { SwitchGuards } from './SwitchGuards';

type Props = {
  network: NetworkRecord;
  fromNimbo?: boolean;
  /** Opens the plan of the whole place. */
  onPlan?: () => void;
};

/** What a network is divided into: its Wi-Fis and its networks of cables, each with a VLAN and addresses of its own. */
function NetworkPlan({ network, fromNimbo = true, onPlan }: Props) {
  const read = useRead(planKey(network), () => readPlan(network));
  const renew = () => void queryClient.invalidateQueries({ queryKey: planKey(network) });
  return (
    <>
      <Reading read={read} loading={<Skeleton kind="block" />} failure={I18n.t('NetSceneSmart.getConfigFailed')}>
        {(plan) => {
          const { obstacle } = plan;
          if (obstacle && obstacle.code !== sceneObstacles.unknownDevice) {
            return <PlanObstacle network={network} fromNimbo={fromNimbo} obstacle={obstacle} />;
          }
          if (!network.gwLayerDevices?.length) return null;
          const desk = { network, fromNimbo, plan, renew };
          return (
            <>
              {onPlan && plan.canAdd && mayWrite(network) !== false ? (
                <Rows>
                  <Row
                    icon="sitemap"
                    title={I18n.t('NetSceneSmart.planAll')}
                    note={I18n.t('NetSceneSmart.planAllNote')}
                    onPress={onPlan}
                  />
                </Rows>
              ) : null}
              <BusinessRows desk={desk} kind="wireless" />
              <BusinessRows desk={desk} kind="lineNet" />
            </>
          );
        }}
      </Reading>
      <SwitchGuards network={network} />
    </>
  );
}

/** Home routers have no plan, and only the cloud knows those of others. */
export function NetSceneSmart(props: Props) {
  const { network } = props;
  return isLedByHomeRouter(network) || !network.nimboGroupId || needGoToLogin() ? null : <NetworkPlan {...props} />;
}
