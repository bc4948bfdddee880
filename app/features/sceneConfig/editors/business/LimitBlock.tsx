import { I18n } from '#/core/text/I18n';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { SpeedLimitBlock } from '../SpeedLimitBlock';

type Props = { flowCfg: FlowCfg; onChange: (change: Pick<SceneBusinessItem, 'flowCfg'>) => void };

const GUARANTEE = 'per_ip';

/** Limits the speed of a Wi-Fi or wired network. A guarantee, which is set elsewhere, stays until a limit replaces it. */
export const LimitBlock = ({ flowCfg, onChange }: Props) => (
  <SpeedLimitBlock
    initState={{
      title: I18n.t('pageSceneWirelessItem.terminalSpeedLimit'),
      open: flowCfg.isLimit && flowCfg.mode !== GUARANTEE,
      downSpeed: flowCfg.downRate,
      upSpeed: flowCfg.upRate,
    }}
    onStateChange={({ open, downSpeed, upSpeed }) =>
      onChange({
        flowCfg: {
          ...flowCfg,
          isLimit: open,
          mode: 'share',
          downRate: downSpeed,
          upRate: upSpeed,
          downRateG: '',
          upRateG: '',
        },
      })
    }
  />
);
