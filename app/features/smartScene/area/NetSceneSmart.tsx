import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { queryClient, renewCoveredReads, useRead } from '#/core/useRead';
import { needGoToLogin } from '#/features/account';
import { isLedByHomeRouter } from '#/model/devices/leader';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import { BusinessRows } from './BusinessRows';
import { PlanObstacle } from './PlanObstacle';
import { planKey, readPlan } from './readPlan';
import { SwitchGuards } from './SwitchGuards';

type Props = NetworkParams & {
  /** Opens the page that sets up all Wi-Fis and wired networks at once. */
  onPlanAll?: () => void;
};

/** Returns a function that tells whether the component is still shown, for callbacks that have waited for the cloud. */
const useIsShown = () => {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return () => isShown.current;
};

/**
 * Lists a network's Wi-Fis and wired networks, which the user can edit, and the protections of its switches. If the
 * cloud can't manage the network, says why in place of the lists.
 */
function NetworkPlan({ network, fromNimbo = true, onPlanAll }: Props) {
  const query = useRead(planKey(network), () => readPlan(network));
  const queryKey = planKey(network);
  /** Also reads while another screen is in front, so that the user comes back to the new lists. */
  const renew = () => {
    void queryClient.invalidateQueries({ queryKey });
    void renewCoveredReads(queryKey);
  };
  /** The lists have just been changed, and are being read again. */
  const isOutdated = !query.error && !!queryClient.getQueryState(queryKey)?.isInvalidated;
  const isShown = useIsShown();
  const loading = (
    <>
      <Skeleton rows={4} />
      <Skeleton rows={3} />
    </>
  );
  return (
    <>
      <Reading query={query} loading={loading} failure={I18n.t('NetSceneSmart.getConfigFailed')}>
        {(plan) => {
          const { obstacle } = plan;
          // An unknown device only keeps the user from editing the lists.
          const hidesLists = obstacle && obstacle.code !== sceneObstacles.unknownDevice;
          if (hidesLists) {
            return <PlanObstacle network={network} fromNimbo={fromNimbo} obstacle={obstacle} />;
          }
          // The editors need to know the gateway.
          if (!network.gwLayerDevices?.length) return null;
          const context = { network, fromNimbo, plan, renew, isOpen: isShown };
          const isReadOnly = mayWrite(network) === false;
          const canPlanAll = onPlanAll && plan.canAdd && !isReadOnly;
          return (
            <View aria-busy={isOutdated} style={[styles.plan, isOutdated && styles.outdated]}>
              {canPlanAll ? (
                <Rows>
                  <Row
                    icon="sitemap"
                    title={I18n.t('NetSceneSmart.planAll')}
                    note={I18n.t('NetSceneSmart.planAllNote')}
                    onPress={onPlanAll}
                  />
                </Rows>
              ) : null}
              <BusinessRows context={context} kind="wireless" />
              <BusinessRows context={context} kind="lineNet" />
            </View>
          );
        }}
      </Reading>
      <SwitchGuards network={network} />
    </>
  );
}

/** Shows nothing for home routers, which have no plan, nor without the cloud, which keeps the plans. */
export function NetSceneSmart(props: Props) {
  const { network } = props;
  return isLedByHomeRouter(network) || !network.nimboGroupId || needGoToLogin() ? null : <NetworkPlan {...props} />;
}

const styles = StyleSheet.create({ plan: { gap: space.m }, outdated: { opacity: 0.4 } });
