import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useCurrentProject } from './currentProject';

type Props = { header: string; title: string };

/** Tells that a project or a link was created, and leads on to its first bridge. */
const Added = ({ header, title }: Props) => {
  useHeader({ title: header });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => replace('creatNetBrideLead')}>
          {I18n.t('netBridgeMng.startAddBridge')}
        </Button>
      }
    >
      <ResultHeader tone="success" title={title} text={I18n.t('netBridgeMng.nextAddBridges')} />
    </Screen>
  );
};

export function AddProjectSuccess() {
  const { project } = useCurrentProject();
  const prjectNameEn = project?.networkName ?? '';
  return (
    <Added header={I18n.t('netBridgeMng.addProj')} title={I18n.t('netBridgeMng.addProjSuccess', { prjectNameEn })} />
  );
}

export function AddGroupSuccess() {
  const { group } = useCurrentProject();
  const groupNameEn = group?.groupName ?? '';
  return (
    <Added
      header={I18n.t('netBridgeMng.addNetBridgeGroup')}
      title={I18n.t('netBridgeMng.addNetBridgeGroupSuccess', { groupNameEn })}
    />
  );
}
