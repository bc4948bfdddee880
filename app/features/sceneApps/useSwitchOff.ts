import { askBefore } from '#/components/overlay/askBefore';
import { useWrite } from '#/core/changes/useWrite';
import { getTimeStamp } from '#/core/helpers/time';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

type SwitchOffOptions = NetworkTarget & {
  /** The key of what is read again afterwards. */
  queryKey: readonly string[];
  title: string;
  message: string;
  /**
   * Ends the programme in the cloud. If it has to wait first, returns the time from which the devices' commands count.
   */
  endProgram: () => Promise<unknown>;
  workType?: SceneBusinessItem['workType'];
  /** Whether a page then shows how the devices apply the change. They may have it once `endProgram` returns. */
  showsProgress?: boolean;
  /** On site, the programme ends at the devices themselves. There, only their password counts. */
  endsOnSite?: boolean;
  onEnded?: () => void;
};

/**
 * Returns a function that asks the user whether to end a programme of the network, such as television, and does so with
 * `endProgram`. Then the programme's card closes, and with `showsProgress`, a page shows how the devices apply the
 * change. `mayEnd`: false if the user may only look. `switchProps`: for a switch that is on and ends the programme.
 */
export const useSwitchOff = ({
  network,
  fromNimbo,
  queryKey,
  title,
  message,
  endProgram,
  workType,
  showsProgress = true,
  endsOnSite = false,
  onEnded,
}: SwitchOffOptions) => {
  const end = useWrite(
    async () => {
      const startSetTime = getTimeStamp();
      const result = await endProgram();
      // Done here, so that it also happens if the user has left the card.
      markProgramsOutdated(network);
      // If `endProgram` had to wait first, it returns when the change began.
      return typeof result === 'number' ? result : startSetTime;
    },
    queryKey,
    (startSetTime) => {
      closeCheckedScene();
      const params = { network, fromNimbo, startSetTime, allDeviceList: [], isFirstEnter: false, workType };
      if (showsProgress) navigate('SmartSceneSetProcess', params);
      onEnded?.();
    },
    { name: `end ${queryKey.join(' ')}` },
  );
  const askToEnd = () => askBefore({ title, message, act: I18n.t('netInfo.switchOff') }, () => end.run());
  const mayEnd = mayWrite(network) !== false || (endsOnSite && !fromNimbo);
  const switchProps = { value: true, loading: end.isBusy, disabled: !mayEnd, onChange: askToEnd };
  return { askToEnd, isEnding: end.isBusy, mayEnd, switchProps };
};
