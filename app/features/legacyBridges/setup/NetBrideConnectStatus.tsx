/*
 * Asks the bridge for its role and its links, and shows each linked bridge with a badge from the
 * local records. One read feeds both the list and the foot. With links, the foot leads to the
 * settings step and hands it the peers that were read; without them, it leads to the help, and the
 * user can read again.
 */
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { navigate, push } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { nbDbGetDevice } from '../projects/nbDb';
import { useOlderBridge } from '../projects/olderBridge';
import { bridgeName, endName, type Peer } from '../projects/oneBridge';
import { LinkedRow } from './LinkedRow';
import { readLinks } from './readLinks';
import { SetupHead, type StepProps, setupStep } from './setupStep';

/** Shows the bridges that a new one is linked with, and whether they are set up. */
export default setupStep(({ visit, bridge, project, group }: StepProps) => {
  const t = I18n.t;
  const runAtBridge = useOlderBridge(bridge);
  // The visit is part of the key, so links that were read on one visit aren't shown as the answer
  // for another.
  const query = useRead(['links of an older bridge', visit], () => runAtBridge(readLinks));
  // Empty while nothing has been read as well as when the bridge has no links. The two are told
  // apart by query.data below.
  const wdsList = query.data?.peers ?? [];
  // Looks only under the current project and group. It can match by MAC because readLinks returns
  // capitals, as readLabel does for scanned bridges.
  const isSetUp = ({ mac }: Peer) => !!nbDbGetDevice(project.lnid, group.groupId, mac);

  const openSettings = () => {
    const { networkName: projectName } = project;
    trackEvent(eventRecords.nbClickAdvancedConfig, { projectName, groupName: group.groupName });
    // The peers travel on as parameters, so the settings step starts with the same list that the
    // user saw here.
    push('NetBrideConfig', { ...bridge, wdsList });
  };
  const openHelp = () => navigate('NetBrideLead');
  const foot = wdsList.length ? (
    <Button type="primary" onPress={openSettings}>
      {t('netBridgeMng.startConfig')}
    </Button>
  ) : (
    <Button onPress={openHelp}>{t('netBridgeMng.bridgeCourse')}</Button>
  );
  // The foot waits for data. Otherwise the help button for a bridge without links would show
  // during the first read or after it failed.
  return (
    <Screen top={<SetupHead step={1} />} foot={query.data && foot}>
      <Reading
        query={query}
        failure={t('netBridgeMng.gettingBridgeErr')}
        isEmpty={({ peers }) => !peers.length}
        empty={
          <Empty
            icon="bridge"
            title={t('netBridgeMng.noBridged')}
            text={t('netBridgeMng.dialFirst')}
            action={t('createNet2.discoverAgain')}
            onAction={() => void query.refetch()}
          />
        }
      >
        {({ role, peers }) => (
          <>
            <Rows title={t('netBridgeMng.connectedBirdge')}>
              <Row
                icon="bridge"
                title={bridgeName(bridge)}
                note={
                  role === 'AP'
                    ? t('netBridgeMng.successBrigeCpe', { count: peers.length })
                    : t('netBridgeMng.brigeApOk')
                }
                right={<StatusBadge text={endName(role)} />}
              />
            </Rows>
            <Rows title={t('netBridgeMng.sameGroupBridge')}>
              {peers.map((peer) => (
                <LinkedRow
                  key={peer.mac}
                  peer={peer}
                  deviceType={bridge.deviceType}
                  right={
                    <StatusBadge
                      tone={isSetUp(peer) ? 'success' : 'neutral'}
                      text={t(isSetUp(peer) ? 'common.configed' : 'common.noConfig')}
                    />
                  }
                />
              ))}
            </Rows>
          </>
        )}
      </Reading>
    </Screen>
  );
});
