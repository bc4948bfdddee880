import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { _getVlanMode } from '#/components/switch/switchPage';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import type { ShownPort } from '#/model/switch/panelRows';
import { placeOf, portTitle } from '#/model/switch/portPlace';
import type { CableState } from '#/services/switch/cloud/cable';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { LinkedKind } from './LinkedKind';
import { PortAlarms } from './PortAlarms';
import { PortFacts } from './PortFacts';
import { PortHead } from './PortHead';
import { PortSummary } from './PortSummary';
import { PortTraffic } from './PortTraffic';
import { groupOf, type SwitchInUse, toShownPort, trackPort } from './shownPort';
import { cableOf, canTest } from './testCables';
import { useCableTest } from './useCableTest';
import { usePortDescription } from './usePortDescription';

/** From this firmware release on, switches can test cables. */
const FIRST_WITH_CABLE_TEST = 2;

/**
 * Returns a function that tests the cable on a port once the user has agreed, and shows the result in a dialog. If the
 * cable can't be tested, the dialog says why.
 */
const useSinglePortTest = (device: SwitchInUse, port?: ShownPort) => {
  const t = I18n.t;
  const showCable = ({ statusText: title, statusReleaseText: message }: CableState) =>
    ask({ title, message, buttons: [{ text: t('common.gotit') }], closeOnBackdrop: true });
  const test = useCableTest(device, (cables) => {
    const cable = port && cableOf(port, cables);
    if (cable?.statusReleaseText) showCable(cable);
  });
  const askToTest = () => {
    if (!port) return;
    if (!canTest(port)) return void showCable(cableOf(port));
    ask({
      title: t('common.notice'),
      message: t('switch.lineTestTip3'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => test.run([port]) }],
      closeOnBackdrop: true,
    });
  };
  return { askToTest, isBusy: test.isBusy };
};

/**
 * The page of one port of a switch: its state, the connected device, alarms, settings and traffic. From here the user
 * can describe the port, change its settings, test its cable and restart its power. A user who may only look sees no
 * buttons. Only through the cloud (`fromNimbo`) are the connected device and the traffic known. If the switch no longer
 * has the port, the page says so.
 */
export default function DevDetailPortInfo({ route }: ScreenProps<'DevDetailPortInfo'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, item, fromNimbo, isLoq, isFep, selPortData, diagnosisInfo = [], scene } = params;
  // The switch's page keeps them up to date.
  const ports = useSelector(({ app }: StoreState) => app.portListData ?? []) as SwitchPort[];
  const currentPort = ports.length ? ports.find(({ port }) => port === selPortData.port) : selPortData;
  const port = currentPort && toShownPort(currentPort, params);

  const { data } = useRead(switchVlansKey(item, 'mode', `${fromNimbo}`), async () => ({
    mode: await _getVlanMode(params),
  }));
  const mode = data?.mode;
  const isReadOnly = mode === 'onlyRead';
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => trackPort(params, '查看交换机实际生效信息'), []);

  const description = usePortDescription(route, port?.description);
  const mayDescribe = fromNimbo && !!mode && !isReadOnly;
  useHeader({
    title: params.title || portTitle(selPortData),
    subtitle: getDeviceName(item),
    right: mayDescribe
      ? {
          label: t('switch.portNote'),
          icon: 'pencil',
          disabled: description.isBusy,
          onPress: description.askDescription,
        }
      : undefined,
  });

  const cableTest = useSinglePortTest(params, port);

  if (!port) {
    return (
      <Screen>
        <Empty icon="ethernet" title={t('switch.portGone')} />
      </Screen>
    );
  }

  const group = groupOf(port);
  // The cloud and the switch itself have different names for these fields.
  const isOnline = (fromNimbo ? item.onlineStatus : (item.status ?? item.onlineStatus)) === 'ON';
  const software = fromNimbo ? item.softwareVersion : (item.software ?? item.softwareVersion);
  /**
   * Opens the form for the port's settings. If the port belongs to a group, only says that such a port can't be set
   * alone.
   */
  const configure = () => {
    if (group) {
      const text = t('switch.currentPortModTip', { aggregate_portEn: group, orderEn: placeOf(port) });
      return tell('common.notice', text);
    }
    trackPort(params, isLoq ? '进入单端口配置页面' : '进入单端口配置页面-FEP');
    const { portList, localOnly, isSupportPoe, productType } = params;
    navigate('DevDetailInfoSet', {
      network,
      fromNimbo,
      item,
      portList,
      localOnly,
      isLoq,
      isFep,
      isSupportPoe,
      productType,
      scene: scene ?? '',
      selAliasData: port,
    });
  };
  const canTestCable = judgeNewVersion(`${software ?? ''}`, FIRST_WITH_CABLE_TEST) && !port.uplink;
  // Managed switches (`isFep`) always have VLANs, smart ones only if the user has chosen so ("MANAGE"). Users who may
  // only read aren't told the choice.
  const managesVlans = isFep || mode === 'MANAGE' || isReadOnly;
  const isSetByScene = !!scene && scene !== 'normal';
  const canRestartPower = !!params.restartPort && port.poeStatus === 'On' && !group;
  const buttons = [
    canTestCable ? (
      <Button key="cable" loading={cableTest.isBusy} onPress={cableTest.askToTest}>
        {t('switch.downLineCheck')}
      </Button>
    ) : null,
    canRestartPower ? (
      <Button key="power" onPress={() => params.restartPort?.(port)}>
        {t('switch.rebootPoe')}
      </Button>
    ) : null,
  ].filter((button) => button !== null);
  return (
    <Screen foot={isOnline && !isReadOnly && buttons.length ? buttons : undefined}>
      {isReadOnly ? <Notice tone="primary" text={t('projectV2.onlyReadSharedProject')} /> : null}
      {cableTest.isBusy ? <Notice tone="primary" text={t('switch.checkingNow')} /> : null}
      <Rows head={<PortHead port={port} />}>
        {fromNimbo ? (
          <LinkedKind
            device={params}
            port={port}
            isAsked={params.isSetDevLink}
            isReadOnly={isReadOnly}
            onMarked={() => params.getPortLinkType?.()}
          />
        ) : null}
        {isOnline && !isReadOnly ? (
          <Row title={t('switch.portConfigTip')} value={t('switch.mod')} onPress={configure} />
        ) : null}
      </Rows>
      <PortAlarms alarms={diagnosisInfo.filter(({ identityKey }) => identityKey === port.alias)} />
      <PortSummary port={port} hasVlans={managesVlans && !isSetByScene} />
      <PortFacts device={params} port={port} />
      {fromNimbo ? <PortTraffic device={params} port={port} knownSamples={params.flowData} /> : null}
    </Screen>
  );
}
