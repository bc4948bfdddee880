import type { ScreenProps } from '#/core/navigation';
import { vlanQuestionFor } from '../address/addressQuestions';
import { HighSettingForm } from '../address/HighSettingForm';
import { LimitBlock } from './LimitBlock';
import { isPreset, WiredEditor } from './WiredEditor';

/**
 * Lets the user add or edit a wired network behind a gateway: its ports, VLAN and addresses. If the app has proposed
 * the network, the user can also limit its speed.
 */
export default function PageSceneLineNetItem({ route }: ScreenProps<'PageSceneLineNetItem'>) {
  const { wanVlanList, canSetDhcpPostion, gwDevList, vuLinkTlDevPorts } = route.params;
  return (
    <WiredEditor
      route={route}
      options={{ wanVlanList }}
      riskOf={(nextBusiness, oldBusiness) => vlanQuestionFor(nextBusiness, oldBusiness, wanVlanList)}
      gwDevList={gwDevList}
      vuLinkTlDevPorts={vuLinkTlDevPorts}
    >
      {(item, change) => (
        <>
          {isPreset(item) && item.flowCfg.enable ? <LimitBlock flowCfg={item.flowCfg} onChange={change} /> : null}
          <HighSettingForm value={item} onChange={change} canSetDhcpPosition={canSetDhcpPostion} />
        </>
      )}
    </WiredEditor>
  );
}
