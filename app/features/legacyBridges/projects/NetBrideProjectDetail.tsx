import { useEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askBefore } from '#/components/overlay/askBefore';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { BridgeGroup } from './BridgeProject';
import { listBridgeItem } from './bridgeProjects';
import { countsLine, createdLine } from './countsLine';
import { chooseGroup, chooseProject, useCurrentProject } from './currentProject';
import { MoreRow } from './MoreRow';
import { NoProject } from './NoProject';
import { renameGroup, renameProject } from './names';
import { nbDbDeleteGroup, nbDbGetGroupsByProject } from './nbDb';

const goHome = () => navigate('HomeTabs');

/**
 * Shows a project of older wireless bridges: its groups of linked bridges. The user can open, rename, delete and add
 * groups, and test the links.
 */
export default function NetBrideProjectDetail({ route }: ScreenProps<'NetBrideProjectDetail' | 'ProjectDetail'>) {
  const t = I18n.t;
  const name = route.params?.name;
  useEffect(() => {
    const namedProject = name && listBridgeItem().find(({ networkName }) => networkName === name);
    if (namedProject) chooseProject(namedProject);
  }, [name]);
  const { project } = useCurrentProject();
  useBackButton(goHome);
  useHeader({
    title: project?.networkName ?? t('netBridgeMng.easyConfigBridge'),
    note: t('netBridgeMng.fieldManagement'),
    right: project && { label: t('netBridgeMng.proNameMod'), icon: 'bianji', onPress: () => renameProject(project) },
    onBack: goHome,
  });
  if (!project) return <NoProject />;
  const { lnid } = project;
  const groups = nbDbGetGroupsByProject(lnid);

  const open = (group: BridgeGroup) => {
    chooseGroup(group);
    navigate('NetBrideGroupDetail');
  };
  const askToDelete = (group: BridgeGroup) =>
    askBefore(
      { title: t('netBridgeMng.deleteNamed', { name: group.groupName }), message: t('netBridgeMng.deleteBridgeTip') },
      () => void nbDbDeleteGroup(lnid, group),
    );
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('AddGroup')}>
          {t('netBridgeMng.newBridgeGroup')}
        </Button>
      }
    >
      {groups.length ? (
        <Rows title={t('netBridgeMng.bridgeGroup')}>
          {groups.map((group) => (
            <MoreRow
              key={group.groupId}
              icon="transit-connection-variant"
              title={group.groupName}
              note={`${countsLine(project, group)}\n${createdLine(group)}`}
              onPress={() => open(group)}
              acts={[
                {
                  act: 'rename',
                  actName: t('netBridgeMng.modifyBridgeGroupName'),
                  actFunc: () => renameGroup(lnid, group),
                },
                { act: 'delete', actName: t('common.delete'), actFunc: () => askToDelete(group) },
              ]}
            />
          ))}
        </Rows>
      ) : (
        <Empty icon="bridge" title={t('netBridgeMng.noGroups')} text={t('netBridgeMng.noGroupsText')} />
      )}
      <Rows>
        <Row
          icon="magnify"
          title={t('netBridgeMng.linkTest')}
          note={t('netBridgeMng.linkCheckTip')}
          onPress={() => navigate('DeviceLinkCheck')}
        />
        <Row
          icon="link-variant"
          title={t('netBridgeMng.pingTool1')}
          note={t('netBridgeMng.pingToolText')}
          onPress={() => navigate('SelectPingDevice')}
        />
      </Rows>
    </Screen>
  );
}
