import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { useCurrentProject } from './currentProject';
import { NoProject } from './NoProject';
import { nbDbGetGroupsByProject } from './nbDb';
import { bridgeName, endName } from './oneBridge';

/** Lists the wireless bridges of the current project, for the user to choose the one that sends a ping. */
export default function SelectPingDevice() {
  const t = I18n.t;
  const { project } = useCurrentProject();
  useHeader({ title: t('netBridgeMng.pingTool1'), subtitle: project?.networkName });
  if (!project) return <NoProject />;
  const groups = nbDbGetGroupsByProject(project.lnid).filter(({ devices }) => devices.length);
  return (
    <Screen>
      {groups.length ? null : (
        <Empty icon="bridge" title={t('netBridgeMng.noBridges')} text={t('netBridgeMng.noBridgesText')} />
      )}
      {groups.map(({ groupId, groupName, devices }) => (
        <Rows key={groupId} title={groupName}>
          {devices.map((bridge) => (
            <Row
              key={bridge.mac}
              icon="bridge"
              title={bridgeName(bridge)}
              note={`${endName(bridge.role)} | ${getWifiName(bridge.mac)}`}
              onPress={() => replace('PingTool', { mac: bridge.mac })}
            />
          ))}
        </Rows>
      ))}
    </Screen>
  );
}
