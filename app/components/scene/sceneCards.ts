import { type ComponentType, createElement } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Skeleton } from '../screen/Skeleton';

type SceneProgram = (typeof sceneProgramKeyList)[keyof typeof sceneProgramKeyList]['key'];

/** What the scene tab gives to the card of a programme. */
export type SceneCardProps = {
  /** Of the network's page; its route holds `network` and `fromNimbo`, too. */
  navigation: object;
  network: NetworkRecord;
  fromNimbo: boolean;
  /** Shows the page's loading overlay; an empty text takes it away. */
  toggleLoadingModal: (text: string) => void;
  /** Marks a programme as open or closed: the card's own unless it is named, open unless it says otherwise. */
  updateApplyStatus: (update?: { name?: string; status?: boolean | string }) => void;
  /** Another number after each refresh of the page. */
  time?: number;
  /** For the card of the cameras, which is shown while they are off: has them looked after. */
  gotoEnableCCTV?: () => void;
};

type Load = () => Promise<{ default: ComponentType<SceneCardProps> }>;

const loads = new Map<string, Load>();
const cards = new Map<string, ComponentType<SceneCardProps>>();

/** An area says here what the scene tab shows for a programme that is open. */
export const registerSceneCard = (key: SceneProgram, load: Load) => void loads.set(key, load);

/** Undefined for a programme without a card: the tab then shows its base view. */
export const sceneCard = (key: string) => {
  const load = loads.get(key);
  if (load && !cards.has(key)) cards.set(key, lazyScreen(load, createElement(Skeleton, { kind: 'block' })));
  return cards.get(key);
};
