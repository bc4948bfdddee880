import { Constant } from '#/core/constants/Constant';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { searchTextOf } from '#/core/text/searchTextOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const YEAR_MS = 365 * 24 * 3600000;

/** Types that the filter offers beside the scenes. */
const OTHER_TYPES = ['BRIDGE', 'ONLINE', 'OTHER'];

const scenes = {
  intl: ['HOTEL', 'SMB', 'VILLA', 'APARTMENT', 'STORE', 'SUPERMARKET', 'CHAIN', 'EDU', 'MONITOR', 'COMMON'],
  default: ['HOTEL', 'SMB', 'VILLA', 'DEWELLING', 'STORE', 'EDU', 'MONITOR', 'COMMON'],
};

const knownScenes = () => (Constant.isIntlVersion() ? scenes.intl : scenes.default);

/** `text` is a key of the catalogue; a project type is named by its scene. */
export type FilterOption = { text: string; selected: boolean; sceneType?: string };

/** Project types, of which several may be chosen; warnings and creation time, with at most one choice each. */
export type ProjectFilter = [types: FilterOption[], issues: FilterOption[], times: FilterOption[]];

const options = (...keys: string[]) => keys.map((text) => ({ text, selected: false }));

export const optionText = ({ text, sceneType }: FilterOption): string =>
  sceneType ? nimboKeyMapSceneTypeName(sceneType) : I18n.t(text);

export const emptyFilter = (): ProjectFilter => [
  [...knownScenes(), ...OTHER_TYPES].map((sceneType) => ({ sceneType, text: '', selected: false })),
  options('projectV2.withWarnings', 'projectV2.withoutWarnings'),
  options('projectV2.createdThisYear', 'projectV2.createdLastYear', 'projectV2.createdBefore'),
];

const names = ['projectV2.projectType', 'projectV2.isHaveWarning', 'projectV2.createTime'];

/** Returns what is chosen in a filter, else its name. */
export const filterLabel = (filter: ProjectFilter, index: number): string =>
  listed((filter[index] ?? []).filter(({ selected }) => selected).map(optionText)) ||
  I18n.t(names[index] ?? 'utils.unknow');

/** Toggles an option. Several types can be chosen, but only one option of the other filters. */
export const pressOption = (filter: ProjectFilter, index: number, pressed: FilterOption): ProjectFilter =>
  filter.map((list, position) =>
    position !== index
      ? list
      : list.map((option) => {
          if (option === pressed) return { ...option, selected: !option.selected };
          return index === 0 ? option : { ...option, selected: false };
        }),
  ) as ProjectFilter;

export const resetOptions = (filter: ProjectFilter, index: number): ProjectFilter =>
  filter.map((list, position) =>
    position === index ? list.map((option) => ({ ...option, selected: false })) : list,
  ) as ProjectFilter;

const ofTypes = (projects: NetworkRecord[], sceneTypes: string[]) => {
  const online = sceneTypes.includes('ONLINE') ? projects.filter(({ onlineCount = 0 }) => onlineCount > 0) : projects;
  const keys = sceneTypes.filter((key) => key !== 'ONLINE');
  if (!keys.length) return online;
  const knownTypes = knownScenes();
  const fits = ({ sceneType = '' }: NetworkRecord) =>
    keys.includes(sceneType) || (keys.includes('OTHER') && !knownTypes.includes(sceneType));
  const networks = online.filter((project) => !project.isBridgeProject && fits(project));
  return keys.includes('BRIDGE') ? [...networks, ...online.filter(({ isBridgeProject }) => isBridgeProject)] : networks;
};

const times: ((age: number) => boolean)[] = [
  (age) => age <= YEAR_MS,
  (age) => age > YEAR_MS && age < 2 * YEAR_MS,
  (age) => age >= 2 * YEAR_MS,
];

export const filterProjectList = (
  projects: NetworkRecord[],
  [types, issues, ages]: ProjectFilter,
  now = Date.now(),
): NetworkRecord[] => {
  const sceneTypes = types.flatMap(({ selected, sceneType }) => (selected && sceneType ? [sceneType] : []));
  const issue = issues.findIndex(({ selected }) => selected);
  const time = times[ages.findIndex(({ selected }) => selected)];
  let foundNetworks = ofTypes(projects, sceneTypes);
  if (issue !== -1) foundNetworks = foundNetworks.filter(({ issueNum = 0 }) => issueNum > 0 === (issue === 0));
  if (time) foundNetworks = foundNetworks.filter(({ createTime = 0 }) => time(now - createTime));
  return foundNetworks;
};

/** The projects whose name holds what was typed. */
export const searchProjects = (projects: NetworkRecord[], typedName: string): NetworkRecord[] => {
  const word = searchTextOf(typedName.trim());
  return word ? projects.filter(({ networkName = '' }) => searchTextOf(networkName).includes(word)) : projects;
};
