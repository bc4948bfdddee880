import { mayUseWifi } from '#/components/network/mayUseWifi';
import { tell } from '#/components/overlay/tell';
import type { RouteName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogMonitoring } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { learnWifis } from '#/model/onSite/learnWifis';
import { whyNotOnWifi } from '#/model/onSite/whyNotOnWifi';
import { hasSkill } from '#/model/skills/skillNames';
import { getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import { diagnosisOf } from '../pages/diagnosisPage';
import { open, openAfter, openWithTopology, type Tools } from './opening';
import { settingTools } from './settingTools';
import type { Toolbox } from './Toolbox';

const { toolBox } = userLogData;

/** Opens a diagnosis after the user has agreed to it. */
const openDiagnosis = (screen: RouteName, params: object) =>
  openAfter('NetInfoDetail.diagnosisNotice', 'toolkit.networkDiagnoise', screen, params);

/** The cloud examines the network. */
const diagnose = ({ network }: Toolbox) =>
  openDiagnosis('NetDiagnosis', { ...diagnosisOf(network), showLeftButton: true, PanRes: true });

/** The main device examines itself, because the cloud doesn't know it. */
const checkMainDevice = (toolbox: Toolbox) => {
  const { network } = toolbox;
  const { mainSsid = '', ssidPassword = '', kestroPassword = '', kestroUserToken = '' } = network;
  openDiagnosis('DeviceCheck', {
    SSID: mainSsid,
    type: 'type253',
    password: ssidPassword,
    kestropassword: kestroPassword,
    isCheckLogin: false,
    isCheckNeighbor: false,
    kestroSid: kestroUserToken,
    onLines: hasSkill(network.skills, 'wanControl') ? () => settingTools.wanSet.start(toolbox) : undefined,
  });
};

export const checkTools = {
  diagnoise: {
    log: [userLogMonitoring, toolBox, toolBox.diagnose],
    start: (toolbox) => {
      const { network, fromNimbo, run } = toolbox;
      trackEvent(eventRecords.toolboxDiagnose);
      if (fromNimbo) return diagnose(toolbox);
      const { syncNimboStatus, mainDeviceSn = '' } = network;
      if (syncNimboStatus !== 'SYNCOK') return checkMainDevice(toolbox);
      run(async () => {
        const { success } = await callInTenant(network, () => getDeviceInfoFromNimbo(mainDeviceSn));
        return () => (success ? diagnose : checkMainDevice)(toolbox);
      });
    },
  },
  netTest: {
    log: [userLogMonitoring, toolBox, toolBox.networkTest],
    start: (toolbox) => openWithTopology('NetCheckIndex', toolbox),
  },
  speedTest: {
    log: [userLogMonitoring, toolBox, toolBox.speedTest],
    start: ({ network, reState, run }) => {
      run(async () => {
        if (!(await mayUseWifi())) return;
        if (await whyNotOnWifi(network)) await learnWifis(network);
        const reason = await whyNotOnWifi(network);
        return () =>
          reason
            ? tell('common.notice', reason)
            : open('SpeedTestIndex', { network, topoType: reState?.topoType, localOnly: true });
      });
    },
  },
  smartCheck: {
    log: [userLogMonitoring, toolBox, toolBox.inspect],
    start: ({ network }) => open('SmartCheckIndex', { network }),
  },
  deliveryReport: {
    log: [userLogMonitoring, toolBox, toolBox.report],
    start: ({ network }) => {
      trackEvent(eventRecords.toolboxReport);
      open('DeliveryReportIndex', { network });
    },
  },
} satisfies Partial<Tools>;
