import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { _getVlanMode, reportSwitchChange } from '#/components/switch/switchPage';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate, type ScreenProps, setParams } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import { placeOf } from '#/model/switch/portPlace';
import { describePort } from '#/model/switch/savePort';
import { validateName } from '#/model/validateName';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { LinkedKind } from './LinkedKind';
import { PortAlarms } from './PortAlarms';
import { PortFacts } from './PortFacts';
import { PortHead } from './PortHead';
import { PortSummary } from './PortSummary';
import { PortTraffic } from './PortTraffic';
import { groupOf, toShownPort, trackPort } from './shownPort';
import { cableOf, canTest } from './testCables';
import { useCableTest } from './useCableTest';

/** One port of a switch: its state, the connected device, and its settings. */
export default function DevDetailPortInfo({ route }: ScreenProps<'DevDetailPortInfo'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, item, fromNimbo, isLoq, isFep, selPortData, diagnosisInfo = [], scene } = params;
  // The switch's page keeps them up to date.
  const ports = useSelector(({ app }: StoreState) => app.portListData ?? []) as SwitchPort[];
  const row = ports.length ? ports.find(({ port }) => port === selPortData.port) : selPortData;
  const port = row && toShownPort(row, params);

  const { data } = useRead(switchVlansKey(item, 'mode', `${fromNimbo}`), async () => ({
    mode: await _getVlanMode(params),
  }));
  const mode = data?.mode;
  const isReadOnly = mode === 'onlyRead';
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => trackPort(params, '查看交换机实际生效信息'), []);

  // The new description, until the switch's page has read it.
  const [written, setWritten] = useState<string>();
  const describe = useWrite(
    async (description: string) => {
      try {
        await describePort(params, selPortData, description);
      } catch (error) {
        // The description may have been saved.
        if (error instanceof Unanswered) void reportSwitchChange('bzSet');
        throw error;
      }
      setWritten(description);
      void reportSwitchChange('bzSet').then(
        (isRead) => isRead && setWritten((current) => (current === description ? undefined : current)),
      );
      return description;
    },
    [],
    (title) => {
      setParams(route, { title });
      toast.showCenterTips(t('switch.portNoteSus'));
    },
  );
  const askDescription = () => {
    trackPort(params, t('switch.portNote'));
    const name = written ?? port?.description ?? '';
    const check = (text: string) =>
      text === name ? t('switch.newPortNoteInput') : (validateName(text, 'description').message ?? '');
    askName({
      title: t('switch.portNote'),
      id: `${item.serialNumber} ${selPortData.port}`,
      name,
      check,
      onConfirm: describe.run,
    });
  };
  const mayDescribe = fromNimbo && !!mode && !isReadOnly;
  const place = t('switch.portIs4', { orderEn: placeOf(selPortData) });
  useHeader({
    title: params.title || place,
    subtitle: getDeviceName(item),
    right: mayDescribe
      ? { label: t('switch.portNote'), icon: 'pencil', disabled: describe.isBusy, onPress: askDescription }
      : undefined,
  });

  const cable = useCableTest(params, (cables) => {
    const state = port && cableOf(port, cables);
    if (state?.statusReleaseText) showCable(state.statusText, state.statusReleaseText);
  });
  const showCable = (title: string, message: string) =>
    ask({ title, message, buttons: [{ text: t('common.gotit') }], closeOnBackdrop: true });
  const testCable = () => {
    if (!port) return;
    const { statusText, statusReleaseText } = cableOf(port);
    if (!canTest(port)) return void showCable(statusText, statusReleaseText);
    ask({
      title: t('common.notice'),
      message: t('switch.lineTestTip3'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => cable.run([port]) }],
      closeOnBackdrop: true,
    });
  };

  if (!port) {
    return (
      <Screen>
        <Empty icon="ethernet" title={t('switch.portGone')} />
      </Screen>
    );
  }

  const group = groupOf(port);
  const isOnline = (fromNimbo ? item.onlineStatus : (item.status ?? item.onlineStatus)) === 'ON';
  const software = fromNimbo ? item.softwareVersion : (item.software ?? item.softwareVersion);
  const configure = () => {
    if (group) {
      const text = t('switch.currentPortModTip', { aggregate_portEn: group, orderEn: placeOf(port) });
      return tell('common.notice', text);
    }
    trackPort(params, isLoq ? '进入单端口配置页面' : '进入单端口配置页面-FEP');
    const { portList, localOnly, isSupportPoe, productType } = params;
    const shared = { network, fromNimbo, item, portList, localOnly, isLoq, isFep, isSupportPoe, productType };
    navigate('DevDetailInfoSet', { ...shared, scene: scene ?? '', selAliasData: port });
  };
  const buttons = [
    judgeNewVersion(`${software ?? ''}`, 2) && !port.uplink ? (
      <Button key="cable" loading={cable.isBusy} onPress={testCable}>
        {t('switch.downLineCheck')}
      </Button>
    ) : null,
    params.restartPort && port.poeStatus === 'On' && !group ? (
      <Button key="power" onPress={() => params.restartPort?.(port)}>
        {t('switch.rebootPoe')}
      </Button>
    ) : null,
  ].filter((button) => button !== null);
  return (
    <Screen foot={isOnline && !isReadOnly && buttons.length ? buttons : undefined}>
      {isReadOnly ? <Notice tone="primary" text={t('projectV2.onlyReadSharedProject')} /> : null}
      {cable.isBusy ? <Notice tone="primary" text={t('switch.checkingNow')} /> : null}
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
      <PortSummary
        port={port}
        hasVlans={(isFep || mode === 'MANAGE' || isReadOnly) && (!scene || scene === 'normal')}
      />
      <PortFacts device={params} port={port} />
      {fromNimbo ? <PortTraffic device={params} port={port} known={params.flowData} /> : null}
    </Screen>
  );
}
