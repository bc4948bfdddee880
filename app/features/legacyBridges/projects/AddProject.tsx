import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate, reset } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listBridgeItem, useBridgeProjects } from './bridgeProjects';
import { NameForm } from './NameForm';
import { checkProjectName, createProject } from './names';

/** Going back from here leads to the project, not to the search before it. */
const showCreated = () =>
  reset([{ routeName: 'HomeTabs' }, { routeName: 'NetBrideProjectDetail' }, { routeName: 'AddProjectSuccess' }]);

/**
 * Asks for the name of a new project of older wireless bridges, and creates it. If there are such projects already,
 * also leads to them.
 */
export default function AddProject() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.addProj') });
  useBridgeProjects();
  const { length: count } = listBridgeItem();
  return (
    <NameForm
      label={t('netBridgeMng.projectName')}
      help={t('netBridgeMng.olderStaysHere')}
      check={checkProjectName}
      create={createProject}
      onDone={showCreated}
    >
      {count ? (
        <Rows>
          <Row
            icon="folder-network"
            title={t('netBridgeMng.toKnownProject')}
            value={count}
            onPress={() => navigate('NetBrideProject')}
          />
        </Rows>
      ) : null}
    </NameForm>
  );
}
