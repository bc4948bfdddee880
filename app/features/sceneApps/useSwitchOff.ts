import { askBefore } from '#/components/overlay/askBefore';
import { useWrite } from '#/core/changes/useWrite';
import { getTimeStamp } from '#/core/helpers/time';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

type SwitchOffOptions = NetworkTarget & {
  /** The key of what is read again afterwards. */
  keys: readonly string[];
  title: string;
  message: string;
  /** Ends the programme in the cloud. If it has to wait first, returns the time from which the devices' commands count. */
  work: () => Promise<unknown>;
  workType?: SceneBusinessItem['workType'];
  /** False: the devices needn't be configured afterwards. */
  hasPush?: boolean;
  onEnded?: () => void;
};

/** Ends a programme of the network, such as television, once the user agrees. */
export const useSwitchOff = ({
  network,
  fromNimbo,
  keys,
  title,
  message,
  work,
  workType,
  hasPush = true,
  onEnded,
}: SwitchOffOptions) => {
  /** Ends the programme, closes its card, and shows how the devices apply the change. */
  const end = useWrite(
    async () => {
      const startSetTime = getTimeStamp();
      const result = await work();
      // Has the programmes read again, even if the user has left the card.
      expectPrograms(network);
      return typeof result === 'number' ? result : startSetTime;
    },
    keys,
    (startSetTime) => {
      closeCheckedScene();
      const params = { network, fromNimbo, startSetTime, allDeviceList: [], isFirstEnter: false, workType };
      if (hasPush) navigate('SmartSceneSetProcess', params);
      onEnded?.();
    },
    { name: `end ${keys.join(' ')}` },
  );
  const askToEnd = () => askBefore({ title, message, act: I18n.t('netInfo.switchOff') }, () => end.run());
  return { askToEnd, isEnding: end.isBusy };
};
