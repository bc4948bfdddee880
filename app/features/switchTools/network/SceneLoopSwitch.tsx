import { useEffect, useRef } from 'react';
import { ask } from '#/components/overlay/ask';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { I18n } from '#/core/text/I18n';
import { LoopReading } from './LoopReading';
import { LoopRows } from './LoopRows';
import { showInScene, takeSetUp } from './showInScene';
import { useLoopSwitches } from './useLoopSwitches';

/**
 * The card for loop prevention on a network's page: one control for all switches, and one for each. If the user has
 * pressed "Set it up" there, it is turned on at all switches as soon as they are read.
 */
export default function SceneLoopSwitch({ network }: SceneCardProps) {
  const t = I18n.t;
  const loops = useLoopSwitches({ network }, true, (isOn) => showInScene(network, isOn));
  const { query, isRead, switches, eligible, set, isBusy, lookOnly } = loops;
  const isOn = eligible.some(({ enable }) => enable);
  // The control for all switches is hidden while it isn't known whether any of them has it on.
  const isKnown = isOn || !switches.some(({ isUnread }) => isUnread);
  const isBeingSetUp = useRef(false);
  useEffect(() => {
    isBeingSetUp.current = takeSetUp();
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the switches are known
  useEffect(() => {
    if (!isRead || !isBeingSetUp.current) return;
    isBeingSetUp.current = false;
    if (eligible.length && !isOn && !lookOnly) set(eligible, true, true);
  }, [isRead]);

  /** Turns loop prevention on at all switches, or off once the user has confirmed it. */
  const turnAll = (enable: boolean) => {
    const changedSwitches = eligible.filter((loopSwitch) => loopSwitch.enable !== enable);
    if (enable) return set(changedSwitches, true, true);
    ask({
      title: t('pageLoopSwitch.closeTitle'),
      message: t('pageLoopSwitch.closeTip'),
      buttons: [
        { text: t('common.cancel') },
        {
          text: t('common.confirm'),
          onPress: () => set(changedSwitches, false, true),
        },
      ],
    });
  };
  return (
    <LoopReading query={query} isRead={isRead}>
      {lookOnly}
      {isKnown ? (
        <Rows note={t('NetDevLoopSwitch.preventLoopTip')}>
          <SwitchRow
            title={t('pageLoopSwitch.preventLoop')}
            value={isOn}
            loading={isBusy}
            disabled={!eligible.length || !!lookOnly}
            onChange={turnAll}
          />
        </Rows>
      ) : null}
      <LoopRows {...loops} />
    </LoopReading>
  );
}
