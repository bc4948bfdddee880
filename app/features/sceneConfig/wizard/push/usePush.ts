import { useEffect, useRef, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { renewCoveredReads } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import { getWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { reTryNimboCmd } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { followPush, initialState } from './followPush';
import type { PushRules } from './pushRules';
import { readCommands } from './readCommands';
import { isFailed } from './repetitions';

type Push = {
  network: NetworkRecord;
  /** Seconds since the epoch, by the phone's clock. */
  startSetTime: number;
  /** The cloud's estimate in seconds, or 0 without one. */
  confPredictSecond?: number;
};

/**
 * Follows how the devices carry out the commands that configure them, and asks the user about his connection if the
 * cloud no longer answers. `retry` lets the devices repeat the failed commands. At the end, reads the network's Wi-Fis
 * anew, also for the pages below.
 */
export const usePush = ({ network, startSetTime, confPredictSecond = 0 }: Push, rules: PushRules) => {
  const maxSeconds = confPredictSecond > 0 ? confPredictSecond : rules.maxSeconds;
  const [state, setState] = useState(() => initialState(maxSeconds));
  const follower = useRef<ReturnType<typeof followPush>>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page follows the one push that it was opened with
  useEffect(() => {
    // If the user leaves before the end, the network's page shows the programmes that are on by then.
    markProgramsOutdated(network);
    follower.current = followPush(() => readCommands(network, startSetTime * 1000), rules, maxSeconds, setState);
    return follower.current.stop;
  }, []);

  const { phase } = state;
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    if (phase !== 'following') return;
    // Runs when the push ends or the page closes. Reads the Wi-Fis from the cloud and stores them: on site, the phone
    // finds the network by their names.
    return () => {
      // The network's page would otherwise list a new Wi-Fi only once the user is about to press something there.
      void renewCoveredReads(wifiKey(network));
      getWireless(network, true, true).catch((error) => console.log('the Wi-Fis could not be read', error));
    };
  }, [phase]);

  const isStopped = state.isLost && phase === 'following';
  useEffect(() => {
    if (!isStopped) return;
    const question = ask({
      title: I18n.t('pageSceneSetResult.getDeviceStateFail'),
      message: I18n.t('pageSceneSetResult.checkNetState'),
      buttons: [{ text: I18n.t('pageSceneSetResult.netConnected'), onPress: () => follower.current?.goOn() }],
      cancelable: false,
    });
    return () => overlays.close(question);
  }, [isStopped]);

  const failedCommands = state.commands.filter(isFailed);
  const { run: retry, isBusy } = useWrite(async () => {
    for (const sn of new Set(failedCommands.map(({ devSn }) => devSn))) {
      // With an empty list, the device repeats all that it hasn't applied. The result appears in the cloud's log.
      await callInTenant(network, () => reTryNimboCmd(sn, { confs: [] }));
    }
    follower.current?.waitAgain(failedCommands);
  }, []);
  return { ...state, failedCommands, retry, isBusy };
};
