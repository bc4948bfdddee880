import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import { mayWrite } from '#/model/share/isShared';
import { balanceLines, readBalancing } from '#/model/wan/balancing';
import { useProgram } from '../useProgram';
import { LinesInUse } from './LinesInUse';

/**
 * Shows how much of their bandwidth the Internet lines use, with a switch that divides the traffic among all lines.
 * Switching it off also closes the card.
 */
export default function Mllb({ network }: SceneCardProps) {
  const t = I18n.t;
  const key = ['lineBalancing', network.lnid];
  const query = useProgram(network, key, {
    read: () => readBalancing(network),
    // The card stays while the lines aren't balanced: its switch also begins that.
    isInUse: () => true,
  });
  const change = useWrite(
    async (isOn: boolean) => {
      await balanceLines(network, isOn);
      markProgramsOutdated(network);
      return isOn;
    },
    key,
    (isOn) => {
      toast.success(t('common.setSuccess'));
      if (!isOn) closeCheckedScene();
    },
    { name: `balance ${network.lnid}` },
  );
  return (
    <>
      <LinesInUse network={network} />
      <Reading query={query} loading={<Skeleton kind="rows" rows={1} />} failure={t('sceneApply.balancingNotRead')}>
        {({ isOn }) => (
          <Rows title={t('NetSceneSmart.schemeConfig')} note={t('sceneApply.netMllbNote')}>
            <SwitchRow
              title={t('sceneApply.netMllb')}
              value={isOn}
              loading={change.isBusy}
              disabled={mayWrite(network) === false}
              onChange={(isWanted) => change.run(isWanted)}
            />
          </Rows>
        )}
      </Reading>
    </>
  );
}
