import { Refused } from '#/core/changes/ensureSuccess';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { keepChosenScene } from '#/model/prepare/networkScene';
import { setSceneType } from '#/model/scene/setSceneType';
import { markProgramsOutdated, type SmartSceneBusiness } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The only scene that the user can rename. */
export const COMMON = 'COMMON';

const MAX_LENGTH = 63;

/** Returns what is wrong with a name, or ''. */
export const checkAlias = (alias: string): string =>
  alias && alias.length <= MAX_LENGTH ? '' : I18n.t('sceneApply.sceneNameValid');

/** Saves the user's name for the network's scene. Throws if the cloud refuses it. */
export const saveAlias = async (network: NetworkRecord, alias: string): Promise<void> => {
  await setSceneType(network, COMMON, alias).catch((error) => {
    throw error instanceof Refused ? new Error(I18n.t('sceneApply.editAliasNameFailed')) : error;
  });
  // Setting the name also gives the network this scene, which has other programmes.
  markProgramsOutdated(network);
  const [firstProgram, ...otherPrograms] = store.getState().internet.smartSceneArray as SmartSceneBusiness[];
  if (firstProgram?.lnid === network.lnid) {
    const renamedProgram: SmartSceneBusiness = { ...firstProgram, alias, scene: COMMON };
    store.dispatch(appActions.setSmartSceneArray([renamedProgram, ...otherPrograms]));
  }
  await keepChosenScene(network, COMMON);
};
