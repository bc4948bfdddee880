/*
 * Lists the bridges that the local records hold for the current project and group, without asking
 * the bridges themselves. The header, the list and the rename action all work on that same choice,
 * and nothing but a notice is shown when it is absent. From here the user opens one bridge, starts
 * to add another, or tests the link.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useCurrentProject } from '../projects/currentProject';
import { NoProject } from '../projects/NoProject';
import { renameGroup } from '../projects/names';
import { nbDbgetDeviceByProjectId } from '../projects/nbDb';
import { bridgeName, endName, shownAddress } from '../projects/oneBridge';

/**
 * Shows one group of linked older wireless bridges: the one at the video recorder, and those at the cameras. The user
 * can open, add and test them, and rename the group.
 */
export default function NetBrideGroupDetail() {
  const t = I18n.t;
  const { project, group } = useCurrentProject();
  // Truthy only if both exist. TypeScript narrows project and group through this constant, which
  // the header and the code after the early return rely on.
  const isThere = project && group;
  // React needs the same hooks on every render, so the header is set before the early return. It
  // must therefore cope without a group: the title falls back to a general one, and there is no
  // rename action.
  useHeader({
    title: group?.groupName ?? t('netBridgeMng.bridgeGroup'),
    subtitle: project?.networkName,
    right: isThere && {
      label: t('netBridgeMng.modifyBridgeGroupName'),
      icon: 'bianji',
      onPress: () => renameGroup(project.lnid, group),
    },
  });
  if (!isThere) return <NoProject />;
  // Read anew on each render and not kept in state, so a render after a change shows the current
  // records.
  const bridges = nbDbgetDeviceByProjectId(project.lnid, group.groupId);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('creatNetBrideLead')}>
          {t('netBridgeMng.addNewBridge')}
        </Button>
      }
    >
      {bridges.length ? (
        <>
          <Rows>
            {bridges.map((bridge) => (
              <Row
                key={bridge.mac}
                icon="bridge"
                title={bridgeName(bridge)}
                note={shownAddress(bridge)}
                right={<StatusBadge text={endName(bridge.role)} />}
                onPress={() => navigate('NetBrideDetail', { mac: bridge.mac })}
              />
            ))}
          </Rows>
          <Rows>
            <Row
              icon="magnify"
              title={t('netBridgeMng.testThisLink')}
              note={t('netBridgeMng.linkCheckTip')}
              onPress={() => navigate('DeviceLinkCheck', { isCheckLink: true })}
            />
          </Rows>
        </>
      ) : (
        <Empty icon="bridge" title={t('netBridgeMng.noBridges')} text={t('netBridgeMng.startAtRecorder')} />
      )}
    </Screen>
  );
}
