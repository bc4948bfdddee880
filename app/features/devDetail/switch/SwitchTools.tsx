import { memo } from 'react';
import { Card } from '#/components/screen/Card';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { ToolGrid } from '#/components/screen/ToolGrid';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { switchGuardsKey } from '#/model/readKeys';
import { antiLoop } from './antiLoop';
import type { SwitchSession, SwitchState } from './session';
import type { SwitchInUse } from './switchInUse';
import { openTool, tools } from './tools';

type Props = { device: SwitchInUse; session: SwitchSession; state: SwitchState; isAdvanced: boolean };

/**
 * A control for loop prevention, and the tools for the whole switch. `isAdvanced`: whether tools for experts are shown,
 * too.
 */
export const SwitchTools = memo(({ device, session, state, isAdvanced }: Props) => {
  const t = I18n.t;
  const { isEnableLoop } = state.details;
  const loopWrite = useWrite((isOnNow: boolean) => antiLoop(device, session, isOnNow), switchGuardsKey(device.network));
  return (
    <>
      <Rows>
        <SwitchRow
          title={t('devDetail.avoidLoopPowerBtn')}
          note={t('devDetail.avoidLoopNote')}
          value={isEnableLoop}
          loading={loopWrite.isBusy}
          onChange={(isOn) => loopWrite.run(!isOn)}
        />
      </Rows>
      {/* Below the control for loops, which tools that are known late would push down. */}
      <Card title={t('devDetail.switchTools')}>
        <ToolGrid
          tools={tools
            .filter(({ isShown }) => isShown(device, state, isAdvanced))
            .map((tool) => ({
              key: tool.key,
              icon: tool.icon,
              label: t(tool.title),
              onPress: () => void openTool(tool, device, session),
            }))}
        />
      </Card>
    </>
  );
});
