import { askName } from '#/components/overlay/askName';
import { getUUID } from '#/core/helpers/ids';
import { checkName } from '#/core/helpers/validate';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { BridgeGroup, BridgeProject } from './BridgeProject';
import { isExstsProjectByName, submitBridgeChange } from './bridgeProjects';
import { chooseGroup, chooseProject } from './currentProject';
import { nbDbAddBridgeProject, nbDbAddGroup, nbDbGetGroupByGroupName, nbDbUpdateGrouptName } from './nbDb';

/** Returns what is wrong with a project's name, or an empty text. */
export const checkProjectName = (name: string): string =>
  checkName(name, 'progectName').message || (isExstsProjectByName(name) ? I18n.t('netBridgeMng.existSameProject') : '');

export const checkGroupName = (projectId: string, name: string): string =>
  checkName(name, 'progectName').message ||
  (nbDbGetGroupByGroupName(projectId, name) ? I18n.t('netBridgeMng.existSameGroup') : '');

/** Creates a project with one group, and opens both. Returns null, or why it failed. */
export const createProject = (networkName: string): string | null => {
  const [lnid, groupId] = [`p_${getUUID()}`, `g_${getUUID()}`];
  const groupName = I18n.t('netBridgeMng.bridgeGroupOf', { number: 1 });
  const fault = nbDbAddBridgeProject(lnid, networkName, groupId, groupName);
  if (fault) return fault;
  chooseProject({ lnid, networkName });
  chooseGroup({ groupId, groupName });
  trackEvent(eventRecords.nbProjectCreate, networkName);
  return null;
};

/** Adds a group to a project, and opens it. Returns null, or why it failed. */
export const createGroup = (projectId: string, groupName: string): string | null => {
  const groupId = `g_${getUUID()}`;
  if (nbDbAddGroup(projectId, groupId, groupName) !== 0) return I18n.t('netBridgeMng.createProjectFail');
  chooseGroup({ groupId, groupName });
  trackEvent(eventRecords.nbGroupCreate, { groupName });
  return null;
};

export const renameProject = ({ lnid, networkName: name }: BridgeProject): void =>
  askName({
    title: I18n.t('netBridgeMng.proNameMod'),
    name,
    check: (typedName) => (typedName === name ? '' : checkProjectName(typedName)),
    onConfirm: (networkName) => {
      submitBridgeChange({ lnid, networkName });
      trackEvent(eventRecords.nbProjectModify, { networkName });
    },
  });

export const renameGroup = (projectId: string, { groupId, groupName: name }: BridgeGroup): void =>
  askName({
    title: I18n.t('netBridgeMng.modifyBridgeGroupName'),
    name,
    check: (typedName) => (typedName === name ? '' : checkGroupName(projectId, typedName)),
    onConfirm: (groupName) => {
      nbDbUpdateGrouptName(projectId, groupId, groupName);
      trackEvent(eventRecords.nbGroupModify, { groupName });
    },
  });
