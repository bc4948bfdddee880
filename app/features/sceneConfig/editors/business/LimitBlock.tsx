import { I18n } from '#/core/text/I18n';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { SpeedLimitBlock } from '../SpeedLimitBlock';

type Props = { flowCfg: FlowCfg; onChange: (change: Pick<SceneBusinessItem, 'flowCfg'>) => void };

const GUARANTEE = 'per_ip';

/**
 * Lets the user limit the speed of a Wi-Fi or wired network. A guaranteed speed, which is set elsewhere, shows as no
 * limit, and stays until the user sets one.
 */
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
