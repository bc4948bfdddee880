import { useSelector } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import type { BridgeGroup, BridgeProject } from './BridgeProject';
import { findBridgeItem, useBridgeProjects } from './bridgeProjects';
import { nbDbGetGroup } from './nbDb';

// The project and the group that the user has opened. Screens take them from here, not from parameters.

export const chooseProject = ({ lnid, networkName }: Pick<BridgeProject, 'lnid' | 'networkName'>): void => {
  store.dispatch(appActions.setProjectId(lnid));
  store.dispatch(appActions.setProjectName(networkName));
};

export const chooseGroup = ({ groupId, groupName }: Pick<BridgeGroup, 'groupId' | 'groupName'>): void => {
  store.dispatch(appActions.setBrideGroupId(groupId));
  store.dispatch(appActions.setBrideGroupName(groupName));
};

/** Returns their current records, or undefined if none is chosen or it was deleted. */
export const useCurrentProject = (): { project?: BridgeProject; group?: BridgeGroup } => {
  useBridgeProjects();
  const projectId = useSelector(({ app }: StoreState) => app.BridgeProjectId);
  const groupId = useSelector(({ app }: StoreState) => app.BridgeGroupId);
  const project = findBridgeItem(projectId) ?? undefined;
  return { project, group: nbDbGetGroup(projectId, groupId) ?? undefined };
};
