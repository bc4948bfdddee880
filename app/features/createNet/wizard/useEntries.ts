import { useKeptState } from '#/core/useKeptState';
import type { NetworkToJoin } from '#/model/create/types';
import { allSceneList, type SceneListEntry } from '#/model/scene/sceneTables';
import type { Discovered } from '../routes';
import { firstLines } from './lines';
import type { ProjectEntries } from './ProjectForm';

/** Returns the entries that the form begins with. An earlier try may have left some. */
const firstEntries = (networkToJoin: NetworkToJoin | undefined, usualScene?: SceneListEntry): ProjectEntries => {
  const { networkName = '', networkMgrPwd = '', placeDue, isFixed } = networkToJoin ?? {};
  const earlierScene = allSceneList.find(({ nimboKey }) => nimboKey === placeDue?.scene);
  return {
    name: networkName,
    password: networkMgrPwd,
    scene: isFixed ? undefined : (earlierScene ?? usualScene),
    alias: placeDue?.alias ?? '',
  };
};

/**
 * Keeps what the user enters for a project and its Internet lines, also if he looks for the devices again. The search may
 * then find the project that his last try has begun on them: `noteProject` gets its id before each try. Everything begins
 * anew if the devices turn out to belong to another project, and the lines also if another device leads to the Internet.
 */
export const useEntries = ({ setup, networkData }: Discovered, isFromAfar: boolean, usualScene?: SceneListEntry) => {
  const { networkToJoin, routeDevice } = networkData;
  const [triedProjectId, noteProject] = useKeptState<string | undefined>(setup, 'tried project', () => undefined);
  const joinsOtherProject = !!networkToJoin && networkToJoin.networkId !== triedProjectId;
  const projectKey = joinsOtherProject ? `project ${networkToJoin.networkId}` : 'new project';
  const linesKey = `lines of ${routeDevice?.serialNumber} in ${projectKey}`;
  const [entries, setEntries] = useKeptState(setup, projectKey, () => firstEntries(networkToJoin, usualScene));
  const [lines, setLines] = useKeptState(setup, linesKey, () => firstLines(networkData, isFromAfar));
  return { entries, setEntries, lines, setLines, noteProject };
};
