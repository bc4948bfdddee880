import { useHeader } from '#/components/header/useHeader';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useCurrentProject } from './currentProject';
import { NameForm } from './NameForm';
import { NoProject } from './NoProject';
import { checkGroupName, createGroup } from './names';

/** Asks for the name of a new group of linked wireless bridges, and adds it to the current project. */
export default function AddGroup() {
  const t = I18n.t;
  const { project } = useCurrentProject();
  useHeader({ title: t('netBridgeMng.addNetBridgeGroup'), subtitle: project?.networkName });
  if (!project) return <NoProject />;
  const { lnid } = project;
  return (
    <NameForm
      label={t('netBridgeMng.groupName')}
      help={t('netBridgeMng.groupNameHelp')}
      check={(name) => checkGroupName(lnid, name)}
      create={(name) => createGroup(lnid, name)}
      onDone={() => replace('AddGroupSuccess')}
    />
  );
}
