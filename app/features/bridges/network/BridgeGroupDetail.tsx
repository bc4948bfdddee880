import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask as askUser } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { tell } from '#/components/overlay/tell';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { isBridgeRestarting } from '#/model/devices/sentAway';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { demandChange, whyFixed } from '../access/belonging';
import { checkEditPykDeviceName, getGroupName, getPykDeviceHostName } from '../access/bridgeNames';
import { accessOf } from '../access/bridgeSession';
import { BridgeGroupTopology } from '../access/topology/BridgeGroupTopology';
import { bridgesKey, useBridge } from '../access/useBridge';
import { failsWith } from '../access/withReason';
import { saveName } from '../device/saveNames';
import { capacityText } from './cameraCapacity';
import { type BridgePair, readPair } from './pairOf';
import { changeWorkModel, channelOptimize } from './tuneLink';

const workModels = [
  { key: 'standard', name: 'netBridgeMng.modelStandard', text: 'netBridgeMng.modelStandardText' },
  { key: 'distance', name: 'netBridgeMng.modelDistance', text: 'netBridgeMng.modelDistanceText' },
  { key: 'speed', name: 'netBridgeMng.modelSpeed', text: 'netBridgeMng.modelSpeedText' },
];

const REFRESH_INTERVAL_MS = 10000;
const MAX_TITLE_LENGTH = 30;
const shorten = (name: string) => (name.length > MAX_TITLE_LENGTH ? `${name.slice(0, MAX_TITLE_LENGTH)}...` : name);

const tellCameraCapacity = ({ tx_speed }: BridgeDetail) =>
  tell('netBridgeMng.canTakeCameraTips', capacityText(Number(tx_speed) || 0), [{ text: I18n.t('common.gotit') }]);

/** Returns which channel the bridge had to leave because of radar, and when. */
const radarNote = (bridge: BridgeDetail) =>
  Number(bridge.dch) > 0 &&
  I18n.t('notice.dsfWarnNoticeContent', {
    hostname: getPykDeviceHostName(bridge),
    channel: bridge.dch,
    time: bridge.dtm,
  });

/**
 * Shows one group of linked wireless bridges: the quality of their links, their channel, and whether they are set for
 * distance or speed. The user can name the group, change that setting, and have the bridges find a better channel.
 */
export default function BridgeGroupDetail({ route }: ScreenProps<'BridgeGroupDetail'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, groupIndex, apSn = '' } = params;
  const runAtBridge = useBridge(params);
  const key = bridgesKey(network, 'pair', apSn);
  const readOrLeave = () =>
    readPair(runAtBridge, apSn).catch((error) => {
      // If the page stayed open, each refresh would ask again.
      if (error instanceof Canceled) back(route);
      throw error;
    });
  const query = useRead(key, readOrLeave, REFRESH_INTERVAL_MS);
  const { data, refetch, isFetching } = query;
  const { bridges = [], head, isLongRange, workModel } = data ?? {};
  const groupName = data ? getGroupName(bridges, groupIndex) : params.groupName;

  const namedBridge = head ?? bridges[0];
  const whyReadOnly = namedBridge && whyFixed(namedBridge, params);
  const mayChange = !!namedBridge && !whyReadOnly;
  const rename = useWrite(
    async (sn: string, name: string) => {
      await demandChange(params);
      await saveName(runAtBridge, sn, name).catch(failsWith('netBridgeMng.failedChangeBridgeGroupName'));
    },
    bridgesKey(network),
    () => toast.showCenterTips(t('netBridgeMng.modifiedBridgeGroupNameSuccess')),
  );
  const askForName = ({ sn }: BridgeDetail) =>
    askName({
      title: t('netBridgeMng.modifyBridgeGroupName'),
      id: sn,
      name: groupName,
      tips: t('netBridgeMng.fillNameOfTheBridgeGroup'),
      check: checkEditPykDeviceName,
      onConfirm: (name) => rename.run(sn, name),
    });
  useHeader({
    title: shorten(groupName) || t('netBridgeMng.unnamedBridgeGroup'),
    subtitle: network.networkName,
    right: mayChange
      ? { label: t('netBridgeMng.modifyBridgeGroupName'), icon: 'bianji', onPress: () => askForName(namedBridge) }
      : undefined,
  });

  const optimize = useWrite(
    async (pair: BridgePair, sn: string) => {
      await demandChange(params);
      await channelOptimize(runAtBridge, pair, sn);
    },
    key,
    () => toast.showCenterTips(t('netBridgeMng.channelChanged')),
    { name: `channel ${apSn}` },
  );
  const saveWorkModel = useWrite(
    async (sn: string, model: string) => {
      await demandChange(params);
      await changeWorkModel(runAtBridge, sn, model);
    },
    key,
    undefined,
    { name: `work model ${apSn}` },
  );
  /** Asks before a change that interrupts the link. */
  const askToInterruptLink = (message: string, act: string, work: () => void) =>
    askUser({
      title: t('common.notice'),
      message,
      buttons: [
        { text: t('netBridgeMng.letmesee'), style: 'cancel' },
        { text: t(act), onPress: work },
      ],
    });
  const askToChangeWorkModel = (sn: string, { key: model, name }: (typeof workModels)[number]) => {
    if (model === workModel) return;
    const question = t('netBridgeMng.changeWorkModelTips', { model: t(name) });
    askToInterruptLink(question, 'netBridgeMng.change', () => saveWorkModel.run(sn, model));
  };

  return (
    <Screen
      refreshing={isFetching && !!data}
      onRefresh={refetch}
      // Only long-range models can look for a better channel.
      foot={
        data && head && isLongRange && mayChange ? (
          <Button
            loading={optimize.isBusy}
            onPress={() =>
              askToInterruptLink(t('netBridgeMng.channelOptimizeTips'), 'netBridgeMng.optimizeNow', () =>
                optimize.run(data, head.sn),
              )
            }
          >
            {t(optimize.isBusy ? 'netBridgeMng.optimizeing' : 'netBridgeMng.channelOptimize')}
          </Button>
        ) : undefined
      }
    >
      <Reading query={query} failure={t('netBridgeMng.getBridgeInfoFailed')}>
        {() => (
          <>
            {whyReadOnly ? <Notice tone="primary" text={whyReadOnly} /> : null}
            <BridgeGroupTopology
              groupList={bridges}
              isRestarting={isBridgeRestarting(
                network.lnid,
                bridges.map(({ sn }) => sn),
              )}
              gotoDetail={(curDev) =>
                navigate('BridgeDeviceDetail', {
                  ...params,
                  deviceInfo: accessOf(params),
                  apSn,
                  curDev,
                  _reFresh: () => void refetch(),
                })
              }
              lookCamera={tellCameraCapacity}
            />
            <Rows>
              <Row
                title={t('netBridgeMng.currentChannel')}
                value={head?.channel || '-'}
                note={sentences(...bridges.map(radarNote)) || undefined}
              />
              <Row title={t('netBridgeMng.nameOfBridge')} value={head?.ssid || '-'} />
            </Rows>
            {head && workModel ? (
              <Rows title={t('netBridgeMng.workModel')}>
                {workModels.map((model) => (
                  <Row
                    key={model.key}
                    title={t(model.name)}
                    note={t(model.text)}
                    chosen={model.key === workModel}
                    disabled={saveWorkModel.isBusy || !mayChange}
                    onPress={() => askToChangeWorkModel(head.sn, model)}
                  />
                ))}
              </Rows>
            ) : null}
          </>
        )}
      </Reading>
    </Screen>
  );
}
