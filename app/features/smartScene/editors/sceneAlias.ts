import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { expectPrograms, type SmartSceneBusiness } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';

/** The scene that can have a name of the user's own. */
export const COMMON = 'COMMON';

const LONGEST = 63;

/** What is wrong with a name, in words. */
export const checkAlias = (alias: string): string =>
  alias && alias.length <= LONGEST ? '' : I18n.t('sceneApply.sceneNameValid');

export const saveAlias = async (network: NetworkRecord, alias: string): Promise<void> => {
  const { code } = await callInTenant(network, () => setNimboScene(network.nimboGroupId, COMMON, alias));
  if (code !== 0) throw new Error(I18n.t('sceneApply.editAliasNameFailed'));
  // With it the network has become that scene, which offers other programmes.
  expectPrograms(network);
  const [first, ...rest] = store.getState().internet.smartSceneArray as SmartSceneBusiness[];
  if (first?.lnid === network.lnid) store.dispatch(appActions.setSmartSceneArray([{ ...first, alias }, ...rest]));
};
