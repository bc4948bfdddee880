import { type ComponentType, createElement } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { Skeleton } from '../screen/Skeleton';

type SceneProgram = (typeof sceneProgramKeyList)[keyof typeof sceneProgramKeyList]['key'];

/** What the scene tab gives to the card of a programme. */
export type SceneCardProps = NetworkTarget & {
  /** Of the network's page; its route holds `network` and `fromNimbo`, too. */
  navigation: object;
  /** Shows the page's loading overlay; an empty text takes it away. */
  toggleLoadingModal: (text: string) => void;
  /** Marks a programme as open or closed; by default the card's own, as open. */
  updateApplyStatus: (update?: { name?: string; status?: boolean | string }) => void;
  /** Changes with each refresh of the page. */
  time?: number;
  /** For the card of the cameras, which is also shown while their programme is off: starts it. */
  gotoEnableCCTV?: () => void;
};

type Load = () => Promise<{ default: ComponentType<SceneCardProps> }>;

const loads = new Map<string, Load>();
const cards = new Map<string, ComponentType<SceneCardProps>>();

/** Registers the card that the scene tab shows for an open programme. */
export const registerSceneCard = (key: SceneProgram, load: Load) => void loads.set(key, load);

/** Returns a programme's card, or undefined if it has none: the tab then shows its base view. */
export const sceneCard = (key: string) => {
  const load = loads.get(key);
  if (load && !cards.has(key)) cards.set(key, lazyScreen(load, createElement(Skeleton, { kind: 'block' })));
  return cards.get(key);
};
