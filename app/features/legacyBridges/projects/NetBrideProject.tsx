import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Empty } from '#/components/screen/Empty';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { BridgeProject } from './BridgeProject';
import { listBridgeItem, useBridgeProjects } from './bridgeProjects';
import { countsLine, createdLine } from './countsLine';
import { chooseProject } from './currentProject';
import { MoreRow } from './MoreRow';
import { renameProject } from './names';
import { nbDbdeleteProject } from './nbDb';

/** Lists the projects of older wireless bridges. The user can open, rename and delete one, or add another. */
export default function NetBrideProject() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.easyConfigBridge') });
  useBridgeProjects();
  const projects = listBridgeItem();

  const open = (project: BridgeProject) => {
    chooseProject(project);
    navigate('NetBrideProjectDetail');
  };
  /** Deletes a project once the user has confirmed it. */
  const askToDelete = ({ lnid, networkName }: BridgeProject) =>
    ask({
      title: t('netBridgeMng.deleteNamed', { name: networkName }),
      message: t('netBridgeMng.delProjectConfirm'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('common.delete'),
          style: 'danger',
          onPress: () => {
            nbDbdeleteProject(lnid);
            trackEvent(eventRecords.nbProjectDelete, networkName);
          },
        },
      ],
    });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('AddProject')}>
          {t('netBridgeMng.addBridgeProject')}
        </Button>
      }
    >
      {projects.length ? (
        <Rows note={t('netBridgeMng.olderStaysHere')}>
          {projects.map((project) => (
            <MoreRow
              key={project.lnid}
              icon="bridge"
              title={project.networkName}
              note={`${countsLine(project)}\n${createdLine(project)}`}
              onPress={() => open(project)}
              acts={[
                { act: 'rename', actName: t('netBridgeMng.proNameMod'), actFunc: () => renameProject(project) },
                { act: 'delete', actName: t('common.delete'), actFunc: () => askToDelete(project) },
              ]}
            />
          ))}
        </Rows>
      ) : (
        <Empty icon="bridge" title={t('netBridgeMng.addYourProject')} text={t('netBridgeMng.newBridgeProject')} />
      )}
    </Screen>
  );
}
